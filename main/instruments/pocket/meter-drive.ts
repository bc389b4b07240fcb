import { mkdir, rm, writeFile } from 'node:fs/promises';
import { dirname, join, parse } from 'node:path';
import { onceFree } from '../../files/safe-write-file.ts';
import type { UpgradeRun } from '../firmware/firmware-upgrade.ts';
import type { Drive } from '../usb.ts';
import { pocketDrive } from '../wire-words.ts';
import type { FirmwarePackage } from './firmware-package.ts';

const BETWEEN_LOOKS_MS = 1000;

/** Waits for a drive that isn't among the known ones. Returns the path of its files. */
export async function findNewDrive(
  { usb, clock }: UpgradeRun,
  known: readonly Drive[],
  timeout: AbortSignal,
): Promise<string> {
  for (;;) {
    const drives = await usb.drives().catch(() => []); // the next attempt may succeed
    const drive = drives.find(({ name, mount }) => mount && !known.some((other) => other.name === name));
    if (drive) return drive.mount;
    await clock.pause(BETWEEN_LOOKS_MS, timeout);
  }
}

/** Replaces the firmware files on the drive. */
export async function fillDrive(drive: string, { files, images }: FirmwarePackage, report: UpgradeRun['report']) {
  for (const [index, item] of pocketDrive.items.entries()) {
    report('sendingFile', ((index + 0.5) / pocketDrive.items.length) * 100);
    const folder = join(drive, pocketDrive.folder, item.folder);
    await onceFree(() => rm(folder, { recursive: true, force: true })); // Windows may still be reading the new drive
    await mkdir(folder, { recursive: true });
    const image = 'image' in item ? images[item.image] : undefined;
    const content: [name: string, data: string | Uint8Array][] = image
      ? [
          [image.file, image.content],
          [checksumName(image.file), image.checksum],
          [pocketDrive.manifest, image.file],
        ]
      : Object.entries(files)
          .filter(([path]) => path.startsWith(`${item.folder}/`) && !path.endsWith('/'))
          .map(([path, data]) => [path.slice(item.folder.length + 1), data]);
    for (const [name, data] of content) await write(join(folder, name), data);
  }
}

/**
 * Makes the meter come back as a serial port. The meter may disconnect before the file is written completely, so
 * failures are ignored.
 */
export const leaveDrive = (drive: string) =>
  write(join(drive, pocketDrive.leave.file), pocketDrive.leave.text).catch(() => {});

/** Waits until the file is on the drive itself: the meter can't read what is still in this computer's memory. */
async function write(path: string, data: string | Uint8Array) {
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, data, { flush: true });
}

function checksumName(file: string): string {
  const { dir, name } = parse(file);
  return join(dir, `${name}.md5`);
}
