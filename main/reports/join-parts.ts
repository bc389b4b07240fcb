import { createReadStream } from 'node:fs';
import { join } from 'node:path';
import { safeStreamToFile } from '../files/safe-write-file.ts';
import { pageOrder, type Work } from './report-kind.ts';

/** Makes one PDF of printed parts, with its pages numbered through. */
export async function joinParts(parts: readonly string[], path: string, work: Work): Promise<void> {
  const whole = join(work.folder, 'whole.pdf');
  await work.workers.run('joinPages', parts, whole, pageOrder(work));
  work.signal.throwIfAborted();
  await safeStreamToFile(createReadStream(whole), path);
}
