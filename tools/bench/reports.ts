// How long the reports take beside the work that none can do without. The screens must have been built.
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ReportName } from '#bridge/reports';
import { silentHost } from '#test/silent-host';
import { openProjects } from '../../main/projects/database.ts';
import { drawSummary } from '../../main/reports/draw-pages.ts';
import { reportManager } from '../../main/reports/open-reports.ts';
import { fromDocuments } from '../../main/reports/read-document.ts';
import { reportOrder } from '../../main/reports/report-order.ts';
import { findBrowser } from '../../main/window/find-browser.ts';
import { openPdfPrinter } from '../../main/window/pdf-printer.ts';
import { PrintBrowser } from '../../main/window/print-browser.ts';
import { storeManyResults } from './busy-program/store-many-results.ts';
import { observe, print } from './database/observe.ts';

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
const requestOf = (report: ReportName, resultIds: readonly string[]) => ({
  ...({
    report,
    resultIds,
    nodeId,
    outputDir,
    reportTitle: report,
    splitSize: 'none',
    locale: 'en',
    markers: 'all',
  } as const),
});
async function measure(report: ReportName, ids: readonly string[], yardstickMs: number, wanted: number) {
  const { result, ms, heldMs } = await observe(async () => {
    const reply = await manager.start(requestOf(report, ids));
    return reply.ok ? reply.ended : undefined;
  });
  if (result?.status !== 'complete' || result.skippedResults) throw new Error(`${report}: ${JSON.stringify(result)}`);
  const ratio = (ms / yardstickMs).toFixed(2);
  print(`${report} of ${ids.length} (wanted: ${wanted})`, `${(ms / 1000).toFixed(1)} s, ${ratio}`, heldMs);
}

const grid = await observe(async () => {
  const rows = await members.getResultsGrid(nodeId);
  await members.loadMeasurementColumns(rows.map(({ id }) => id));
  return rows;
});
print('The grid loads 30,000 results', `${(grid.ms / 1000).toFixed(1)} s`, grid.heldMs);
const ids = grid.result.map(({ id }) => id);
await measure('summaryReportCsv', ids, grid.ms, 1);

const thousand = ids.slice(-1000);
const read = await observe(() => fromDocuments(context.store.folder, thousand, () => 0));
await measure('detailedReportCsv', thousand, read.ms, 2);

const two = ids.slice(0, 2000);
await printer.print('', {}); // starts the browser
const rows = await members.getResultRows(nodeId, two);
const html = drawSummary(await reportOrder(context, requestOf('summaryReportPdf', []), ''), rows);
const printed = await observe(() => printer.print(html, { preferCSSPageSize: true }));
await measure('summaryReportPdf', two, printed.ms, 1.2);

await manager.close();
await projects.close();
rmSync(folder, { recursive: true });
