import type { Api, UpdateEventType } from '#bridge/api';
import type { Push } from '#bridge/objects';
import { networkInterfaces } from 'node:os';
import type { Log } from '../log.ts';
import { downloadUpdate } from './download-update.ts';
import { describeFailure } from './describe-failure.ts';
import { isNewer } from './is-newer.ts';
import { manifestName, updateChannel } from './update-channel.ts';
import { readManifest, type UpdateManifest } from './update-manifest.ts';

const FIRST_CHECK_MS = 10_000;
const BETWEEN_CHECKS_MS = 4 * 3600 * 1000;

interface UpdateOptions {
  version: string;
  /** Base address of the feed, with its slash; it has a folder for each channel. */
  feed: string;
  /** Where downloads go. */
  folder: string;
  push: Push;
  log: Log;
  /** Ends the program. */
  exit: () => void;
  isOnline?: () => boolean;
}

/** Looks for newer versions on a static feed, and has one ready when the program ends. */
export function updates({ version, feed, folder, push, log, exit, isOnline = hasNetwork }: UpdateOptions) {
  const { channel, folder: channelFolder } = updateChannel(version);
  const address = new URL(`${channelFolder}/`, feed).href;
  const manifest = address + manifestName(channel);
  const tell = (kind: UpdateEventType, newVersion = '') => push('updateEvent', { kind, version: newVersion });
  let automatic = true;
  let offered: UpdateManifest | undefined;
  let downloaded: { version: string; path: string } | undefined;
  let downloading: Promise<void> | undefined;
  let startsAfterInstall = false;
  const timers: NodeJS.Timeout[] = [];
  const logFailure = (error: unknown) => log.error(describeFailure(error, address, channel, manifest));

  async function findNewer(): Promise<UpdateManifest | undefined> {
    const reply = await fetch(manifest);
    if (!reply.ok) throw new Error(`${reply.status} ${reply.statusText}`);
    const found = readManifest(await reply.text());
    if (!found) throw new Error('The manifest names no version, path or sha512');
    return isNewer(found.version, version) ? found : undefined;
  }

  /** One download at a time: the user may ask for what is already on its way. */
  function download(): Promise<void> {
    downloading ??= downloadOffered().finally(() => {
      downloading = undefined;
    });
    return downloading;
  }

  async function downloadOffered() {
    if (!offered || downloaded?.version === offered.version) return;
    const { version: newVersion } = offered;
    downloaded = { version: newVersion, path: await downloadUpdate(address, offered, folder) };
    tell('downloaded', newVersion);
  }

  async function check() {
    if (!isOnline()) return;
    try {
      offered = await findNewer();
      if (!offered) return tell('not-available');
      if (downloaded?.version === offered.version) return;
      tell(automatic ? 'available' : 'available-silent', offered.version);
      if (automatic) await download();
    } catch (error) {
      logFailure(error);
      log.error('Update check failed:', error);
    }
  }

  return {
    check,
    /** Once soon, and again and again when the user wants updates to come by themselves. */
    startAutoUpdateChecks(autoUpdateEnabled: boolean) {
      automatic = autoUpdateEnabled;
      timers.push(setTimeout(() => void check(), FIRST_CHECK_MS).unref());
      if (automatic) timers.push(setInterval(() => void check(), BETWEEN_CHECKS_MS).unref());
    },
    /** Ends the checks; what was downloaded is installed now that the program is closed, and starts if the user wants that. */
    close(install: (path: string, startAgain: boolean) => void) {
      timers.forEach(clearTimeout);
      if (downloaded) install(downloaded.path, startsAfterInstall);
    },
    members: {
      async triggerUpdate() {
        await download().catch((error) => {
          logFailure(error);
          throw error; // the user asked for it, and is told
        });
      },
      async restartApp() {
        startsAfterInstall = true;
        exit();
      },
    } satisfies Partial<Api>,
  };
}

const hasNetwork = () =>
  Object.values(networkInterfaces()).some((addresses) => addresses?.some(({ internal }) => !internal));
