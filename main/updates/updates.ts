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
  /** Address of the feed, ending with a slash. The feed has a folder for each channel. */
  feed: string;
  /** Where downloads are stored. */
  folder: string;
  push: Push;
  log: Log;
  /** Ends the program. */
  exit: () => void;
  isOnline?: () => boolean;
}

/**
 * Looks for newer versions on a web server with static files. A version that was downloaded is installed when the
 * program ends.
 */
export function updates({ version, feed, folder, push, log, exit, isOnline = hasNetwork }: UpdateOptions) {
  const { channel, folder: channelFolder } = updateChannel(version);
  const address = new URL(`${channelFolder}/`, feed).href;
  const manifest = address + manifestName(channel);
  const pushEvent = (kind: UpdateEventType, newVersion = '') => push('updateEvent', { kind, version: newVersion });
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

  /** Downloads the offered version. Calls during the download wait for it: the user can ask for it a second time. */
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
    pushEvent('downloaded', newVersion);
  }

  async function check() {
    if (!isOnline()) return;
    try {
      offered = await findNewer();
      if (!offered) return pushEvent('not-available');
      if (downloaded?.version === offered.version) return;
      pushEvent(automatic ? 'available' : 'available-silent', offered.version);
      if (automatic) await download();
    } catch (error) {
      logFailure(error);
      log.error('Update check failed:', error);
    }
  }

  return {
    check,
    /** Checks once soon after the start, and then regularly if updates are to be installed without asking. */
    startAutoUpdateChecks(autoUpdateEnabled: boolean) {
      automatic = autoUpdateEnabled;
      timers.push(setTimeout(() => void check(), FIRST_CHECK_MS).unref());
      if (automatic) timers.push(setInterval(() => void check(), BETWEEN_CHECKS_MS).unref());
    },
    /** Ends the checks, and installs the downloaded version. Call it when everything else has been closed. */
    close(install: (path: string, startAgain: boolean) => void) {
      timers.forEach(clearTimeout);
      if (downloaded) install(downloaded.path, startsAfterInstall);
    },
    members: {
      async triggerUpdate() {
        await download().catch((error) => {
          logFailure(error);
          throw error; // the screens tell the user, who asked for it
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
