import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { inParallel } from '#kit/work/in-parallel';
import type { Work } from './report-kind.ts';

/** Prints documents that follow each other, and answers their files. */
export const printDocuments = (documents: readonly string[], name: string, { folder, printer, signal }: Work) =>
  inParallel(documents, 4, async (html, place) => {
    signal.throwIfAborted();
    const path = join(folder, `${name}${place}.pdf`);
    await writeFile(path, await printer.print(html, { preferCSSPageSize: true }));
    return path;
  });
