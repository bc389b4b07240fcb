// How long reports take, compared with the part of the work that can't be avoided. The screens must have been built.
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { JumboReportRequest, ReportName } from '#bridge/reports';
import { silentHost } from '#test/silent-host';
import { inParallel } from '#kit/work/in-parallel';
import { cut } from '#kit/work/in-slices';
import { openProjects } from '../../main/projects/database.ts';
import { drawBatch, drawSummary } from '../../main/reports/draw-pages.ts';
import { reportManager } from '../../main/reports/open-reports.ts';
import { mapDocuments } from '../../main/reports/read-document.ts';
import { reportOrder } from '../../main/reports/report-order.ts';
import { findBrowser } from '../../main/window/find-browser.ts';
import { openPdfPrinter } from '../../main/window/pdf-printer.ts';
import { PrintBrowser } from '../../main/window/print-browser.ts';
import { storeManyResults } from './busy-program/store-many-results.ts';
import { blockedNote, observe } from './database/observe.ts';
import { inSeconds, print, wanted } from './figures.ts';

const folder = mkdtempSync(join(tmpdir(), 'reports-bench-'));
const outputDir = join(folder, 'out');
mkdirSync(outputDir);
const projects = await openProjects({ folder, ...silentHost });
const { context, members } = projects;
await storeManyResults(projects, 'Ring', 30_000, 1000);
const nodeId = (await members.getAllProjects()).find(({ name }) => name === 'Ring')!.id;

const dist = join(import.meta.dirname, '../../dist');
const printer = openPdfPrinter(() => new PrintBrowser(findBrowser() ?? '', join(folder, 'printer'), dist));
const manager = reportManager({ folder, printer, ...silentHost, product: 'Lumatrace' }, projects);
const requestOf = (report: ReportName, resultIds: readonly string[]): JumboReportRequest => ({
  report,
  resultIds,
  nodeId,
  outputDir,
  reportTitle: report,
  splitSize: 1000,
  locale: 'en',
  markers: 'all',
});
async function measure(report: ReportName, ids: readonly string[], yardstickMs: number, maxShare: number) {
  const { result, ms, blockedMs } = await observe(async () => {
    const reply = await manager.start(requestOf(report, ids));
    return reply.ok ? reply.ended : undefined;
  });
  if (result?.status !== 'complete' || result.skippedResults) throw new Error(`${report}: ${JSON.stringify(result)}`);
  const share = `${(ms / yardstickMs).toFixed(2)} of its yardstick`;
  print(`${report} of ${ids.length}`, inSeconds(ms), share, wanted(maxShare), blockedNote(blockedMs));
  return ms;
}

const grid = await observe(async () => {
  const rows = await members.getResultsGrid(nodeId);
  await members.loadMeasurementColumns(rows.map(({ id }) => id));
  return rows;
});
print('The grid loads 30,000 results', inSeconds(grid.ms), blockedNote(grid.blockedMs));
const ids = grid.result.map(({ id }) => id);
await measure('summaryReportCsv', ids, grid.ms, 1);

const thousand = ids.slice(-1000);
const read = await observe(() => mapDocuments(context.store.folder, thousand, () => 0));
await measure('detailedReportCsv', thousand, read.ms, 2);

// The first of these reports also starts the browser, so it is compared with 3 seconds, and the second one with 2.
await measure('detailedReportByLabel', thousand.slice(0, 20), 3000, 1);
await measure('detailedReportByLabel', thousand.slice(20, 40), 2000, 1);
const order = await reportOrder(context, requestOf('detailedReportByLabel', []), '');
const pages: string[] = [];
for (const batch of cut(thousand, 25)) pages.push((await drawBatch(context.store.folder, batch, order, folder)).html);
const paper = { preferCSSPageSize: true };
const printedAlone = await observe(() => inParallel(pages, 4, (page) => printer.print(page, paper)));
const oneFileMs = await measure('detailedReportByLabel', thousand, printedAlone.ms, 1.3);

// Five files may take five times as long as one, although each begins with a line for every label of the report.
await measure('detailedReportByLabel', ids.slice(0, 5000), oneFileMs, 5);

const twoThousand = ids.slice(0, 2000);
const rows = await members.getResultRows(nodeId, twoThousand);
const documents = drawSummary(await reportOrder(context, requestOf('summaryReportPdf', []), ''), rows);
const printed = await observe(() => inParallel(documents, 4, (html) => printer.print(html, paper)));
await measure('summaryReportPdf', twoThousand, printed.ms, 1.2);

await manager.close();
await projects.close();
rmSync(folder, { recursive: true });
