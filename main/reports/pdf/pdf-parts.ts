import { createReadStream } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { inParallel } from '#kit/work/in-parallel';
import { LARGE_FILE_RETRIES, safeStreamToFile } from '../../files/safe-write-file.ts';
import { pageOrder, type Work } from '../report-kind.ts';

/** Prints HTML documents, and returns the paths of the PDF files in the same order. */
export const printParts = (documents: readonly string[], name: string, { folder, printer, signal }: Work) =>
  inParallel(documents, 4, async (html, index) => {
    signal.throwIfAborted();
    const path = join(folder, `${name}${index}.pdf`);
    await writeFile(path, await printer.print(html, { preferCSSPageSize: true }));
    return path;
  });

/** Joins printed parts into one PDF with page numbers. */
export async function joinParts(parts: readonly string[], path: string, work: Work): Promise<void> {
  const wholePath = join(work.folder, 'whole.pdf');
  await work.workers.run('joinPages', parts, wholePath, pageOrder(work));
  work.signal.throwIfAborted();
  await safeStreamToFile(createReadStream(wholePath), path, LARGE_FILE_RETRIES);
}
