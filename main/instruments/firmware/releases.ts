import { createWriteStream } from 'node:fs';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { Log } from '../../log.ts';
import type { Release } from './firmware-upgrade.ts';

interface Manifest {
  formatVersion?: unknown;
}

/** Returns the release that `choose` finds in the maker's list, if there is one and the list can be read. */
export async function findRelease<List extends Manifest>(
  address: string,
  choose: (list: List) => Release | undefined,
  log: Log,
): Promise<Release | undefined> {
  try {
    const reply = await fetch(address);
    if (!reply.ok) throw new Error(`Error fetching ${address} version manifest: ${reply.status}`);
    const list = (await reply.json()) as List;
    if (list.formatVersion !== '1.0') throw new Error(`Unsupported version ${list.formatVersion}`);
    const release = choose(list);
    if (!release?.url) {
      log.info('No latest release url found at', address);
      return undefined;
    }
    if (address.startsWith('https:') && new URL(release.url).protocol !== 'https:')
      throw new Error(`${release.url} is not as safe as its list`);
    return release;
  } catch (error) {
    log.warn('Error checking', address, 'latest version:', error);
    return undefined;
  }
}

/** Reports each new percentage, or only 100 at the end when the server doesn't say how long the file is. */
export async function downloadRelease(url: string, file: string, onProgress: (percent: number) => void): Promise<void> {
  const reply = await fetch(url);
  if (!reply.ok || !reply.body)
    throw new Error(`Firmware download failed: HTTP ${reply.status} ${reply.statusText} from ${url}`);
  const length = Number(reply.headers.get('content-length'));
  let received = 0;
  let lastPercent = 0;
  const counted = reply.body.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      transform(piece, controller) {
        controller.enqueue(piece);
        received += piece.length;
        const percent = length ? Math.floor((received / length) * 100) : lastPercent;
        if (percent === lastPercent) return;
        lastPercent = percent;
        onProgress(percent);
      },
    }),
  );
  await pipeline(Readable.fromWeb(counted), createWriteStream(file));
  if (lastPercent !== 100) onProgress(100);
}
