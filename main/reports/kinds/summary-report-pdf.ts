import { joinParts, printParts } from '../pdf/pdf-parts.ts';
import { pageOrder, rangedFiles, type ReportKind } from '../report-kind.ts';
import { foundRows } from '../summary/found-rows.ts';

const RESULTS_PER_FILE = 2000;

/** The rows of the grid on landscape pages, in a table for each kind of test. */
export const summaryReportPdf: ReportKind = {
  isAllOrNothing: true,
  files: (order) => rangedFiles(order, RESULTS_PER_FILE, 'pdf'),
  async write(path, file, work) {
    const rows = await foundRows(file, work);
    const documents = await work.workers.run('drawSummary', pageOrder(work), rows);
    await joinParts(await printParts(documents, 'summary', work), path, work);
    work.done(rows.length);
  },
};
