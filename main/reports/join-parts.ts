import { createReadStream } from 'node:fs';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { safeStreamToFile } from '../files/safe-write-file.ts';
import { pageOrder, type Work } from './report-kind.ts';

/** Makes one PDF of printed parts, with its pages numbered through. The parts go: the next file needs the room. */
export async function joinParts(parts: readonly string[], path: string, work: Work): Promise<void> {
  const whole = join(work.folder, 'whole.pdf');
  await work.workers.run('joinPages', parts, whole, pageOrder(work));
  work.signal.throwIfAborted();
  await safeStreamToFile(createReadStream(whole), path);
  // A part that another program still holds goes with the folder of the job.
  await Promise.allSettled([whole, ...parts].map((part) => rm(part)));
}
