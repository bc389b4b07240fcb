import { open } from 'node:fs/promises';
import { type AssetDetails, type FirmwareStatus, isUpgrading } from '#bridge/instrument';
import type { InstrumentSettings } from '../../build-settings.ts';
import type { Log } from '../../log.ts';
import { untilAborted } from '../clock.ts';
import { type FirmwareUpgrade, type Release, type UpgradeRun, willRestart } from '../firmware/firmware-upgrade.ts';
import { findRelease } from '../firmware/releases.ts';
import type { SerialPort } from '../serial-port.ts';
import { versionGreaterOrEqualThanVersion } from '../versions.ts';
import { probeProtocol, releaseLists } from '../wire-words.ts';
import { isParex, sharedVersion } from './features.ts';
import type { ProbeRequests } from './requests.ts';

interface ReleaseList {
  formatVersion?: unknown;
  models?: readonly { model: string; versions: readonly Release[] }[];
}

const BLOCK_BYTES = 32_768;
const BETWEEN_REPORTS_MS = 300;
const AFTER_UPLOAD_MS = 1000;
const APPLY_ANSWER_LIMIT_MS = 40_000;
const BETWEEN_APPLIES_MS = 41_000;
const STATUS_ANSWER_LIMIT_MS = 25_000;
const BETWEEN_LOOKS_MS = 2000;
/** Limits each of three steps: to accept the file, to apply it and to restart. */
const STEP_LIMIT_MS = 16 * 60_000;

export function probeUpgrade(
  port: SerialPort,
  requests: ProbeRequests,
  details: AssetDetails,
  { releases }: InstrumentSettings,
  log: Log,
): FirmwareUpgrade {
  const { ask } = requests;

  async function upload(path: string, { clock, report }: UpgradeRun) {
    const file = await open(path);
    try {
      const { size } = await file.stat();
      await ask('PUT', probeProtocol.upgrade, { upgradeType: probeProtocol.upgradeKind });
      report('sendingFile');
      await requests.writeRaw(async (write) => {
        await write(probeProtocol.upload(size));
        const block = Buffer.alloc(BLOCK_BYTES);
        let reportedAt = -Infinity;
        let sent = 0;
        while (sent < size) {
          const { bytesRead } = await file.read(block, 0, BLOCK_BYTES, sent);
          if (!bytesRead) throw new Error('The file has become shorter');
          await write(block.subarray(0, bytesRead));
          sent += bytesRead;
          if (clock.now() - reportedAt <= BETWEEN_REPORTS_MS) continue;
          report('sendingFile', Math.floor((sent / size) * 100));
          reportedAt = clock.now();
        }
        report('preparing');
        await clock.pause(AFTER_UPLOAD_MS);
      });
    } finally {
      await file.close();
    }
  }

  /** Repeats the request to install the file until the probe answers. It answers only after it has checked the file. */
  async function apply({ clock }: UpgradeRun) {
    await port.write('\n');
    const timeout = clock.limit(STEP_LIMIT_MS);
    for (;;) {
      const start = clock.now();
      try {
        return await ask('POST', probeProtocol.apply, { fileName: probeProtocol.uploaded }, APPLY_ANSWER_LIMIT_MS);
      } catch (error) {
        if (port.gone.aborted) throw error;
        log.info('Status got error:', error);
      }
      await clock.pause(Math.max(0, start + BETWEEN_APPLIES_MS - clock.now()), timeout);
    }
  }

  /** Passes on what the probe reports. Returns its last status when it has left USB to restart, or has failed. */
  async function follow({ clock, forward }: UpgradeRun) {
    let status: FirmwareStatus = { upgradeStatus: 'applying', features: [] };
    forward(status);
    const timeout = clock.limit(STEP_LIMIT_MS);
    while (!port.gone.aborted && isUpgrading(status)) {
      const answer = ask<FirmwareStatus>('GET', probeProtocol.upgradeStatus, undefined, STATUS_ANSWER_LIMIT_MS);
      // The request fails while the probe is busy, and after it has left USB.
      const newStatus = await answer.catch((error) => void log.info('Status got error:', error));
      if (newStatus) {
        status = newStatus;
        forward(status);
      }
      if (isUpgrading(status) && !port.gone.aborted) await clock.pause(BETWEEN_LOOKS_MS, timeout);
    }
    if (isUpgrading(status)) return 'rebooting';
    // Waits until the probe has left USB. If the program found it before that, the upgrade would be reported as
    // complete too early.
    if (willRestart(status.upgradeStatus)) await untilAborted(port.gone, clock.limit(STEP_LIMIT_MS)).catch(() => {});
    return status.upgradeStatus;
  }

  return {
    async latestRelease() {
      const { model } = details.assetInfo;
      const [address, minVersion] = isParex(details)
        ? [releases.probe + releaseLists.probe, '2.1.0']
        : [releases.holtra + releaseLists.holtra, '0.0.0'];
      return model ? findRelease<ReleaseList>(address, (list) => newestFor(model, minVersion, list), log) : undefined;
    },
    async prepare() {
      if (sharedVersion(details, 'firmware') === undefined)
        throw new Error('sendUpgradeFile requested when Firmware API is unsupported');
      return async function upgradeProbe(file, run) {
        await upload(file, run);
        await apply(run);
        return follow(run);
      };
    },
  };
}

/** Returns the newest version, or the last of several equal ones. The list names models by regular expressions. */
function newestFor(model: string, minVersion: string, { models = [] }: ReleaseList): Release | undefined {
  const versions = models.find(({ model: pattern }) => matches(pattern, model))?.versions ?? [];
  return versions.reduce<Release | undefined>(
    (best, next) => (versionGreaterOrEqualThanVersion(next.version, best?.version ?? minVersion) ? next : best),
    undefined,
  );
}

function matches(pattern: string, model: string): boolean {
  try {
    return new RegExp(pattern).test(model);
  } catch {
    return false; // the list has an invalid expression; others may be valid
  }
}
