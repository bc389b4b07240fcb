import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { joinParts } from '../join-parts.ts';
import { pageOrder, rangedFiles, type ReportKind } from '../report-kind.ts';
import { foundRows } from '../summary/found-rows.ts';

/** Results in one file. */
const FILE_SIZE = 2000;

/** The grid on landscape pages, a table for each kind of test. */
export const summaryReportPdf: ReportKind = {
  isAllOrNothing: true,
  files: (order) => rangedFiles(order, FILE_SIZE, 'pdf'),
  async write(path, file, work) {
    const { folder, printer, signal, workers, done } = work;
    const rows = await foundRows(file, work);
    const html = await workers.run('drawSummary', pageOrder(work), rows);
    signal.throwIfAborted();
    const printed = join(folder, 'summary.pdf');
    await writeFile(printed, await printer.print(html, { preferCSSPageSize: true }));
    await joinParts([printed], path, work);
    done(rows.length);
  },
};
