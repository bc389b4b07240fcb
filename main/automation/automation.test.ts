import assert from 'node:assert/strict';
import { mkdtempSync, readFileSync, rmSync, statSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test, type TestContext } from 'node:test';
import { fileURLToPath } from 'node:url';
import { PDFDocument } from '@cantoo/pdf-lib';
import type { CDM } from '#cdm';
import { openTestProjects } from '#test/projects';
import { silentHost } from '#test/silent-host';
import { reportManager } from '../reports/open-reports.ts';
import { readPdfText } from './compare/read-pdf-text.ts';
import { startAutomationServer } from './server.ts';

const example = (name: string) => fileURLToPath(new URL(`../../examples/${name}`, import.meta.url));

interface Answer {
  error?: string;
  projectId: string;
  succeeded: number;
  duplicates: number;
  count: number;
  results: { measType: string; cdm: CDM }[];
  csvData: object[][];
  projects: { name: string }[];
}

/** Replaces the browser that prints the pages of a report. */
async function onePage(): Promise<Buffer> {
  const document = await PDFDocument.create();
  document.addPage();
  return Buffer.from(await document.save());
}

async function start(t: TestContext) {
  const projects = await openTestProjects(t);
  const folder = mkdtempSync(join(tmpdir(), 'automation-'));
  const printer = { print: onePage, close: async () => {} };
  const reports = reportManager({ folder, printer, ...silentHost, product: '' }, projects);
  const server = await startAutomationServer({ ...silentHost, projects, reports }, 0, folder);
  t.after(async () => {
    await server.close();
    await reports.close();
    rmSync(folder, { recursive: true });
  });
  const ask = async (request: string, body?: unknown, token = server.token) => {
    const [method = 'GET', path = ''] = request.split(' ');
    const response = await fetch(`http://127.0.0.1:${server.port}${path}`, {
      method,
      headers: { 'X-Automation-Token': token },
      ...(body !== undefined && { body: typeof body === 'string' ? body : JSON.stringify(body) }),
    });
    return { status: response.status, body: (await response.json()) as Answer };
  };
  return { ask, folder, ...server };
}

test('requests need the token, and only the user can read its file', async (t) => {
  const { ask, folder, token, port } = await start(t);
  assert.deepEqual(await ask('GET /nowhere', undefined, 'x'), { status: 401, body: { error: 'Unauthorized' } });
  const file = join(folder, 'lumatrace-automation.json');
  assert.deepEqual(JSON.parse(readFileSync(file, 'utf8')), { token, port });
  if (process.platform !== 'win32') assert.equal(statSync(file).mode & 0o777, 0o600);
});

test('a project is created, filled, read and deleted', async (t) => {
  const { ask, folder } = await start(t);
  await ask('POST /api/projects', { name: ' ' });
  const created = await ask('POST /api/projects', { name: 'Ring' });
  assert.equal(created.status, 201);
  const { projectId } = created.body;

  const filePaths = [example('Campus-B2_Panel3_Tier1.json'), example('Harbour-MillLane_F07_1310.sor')];
  const files = { parentId: projectId, filePaths };
  const imported = await ask(`POST /api/projects/${projectId}/files`, files);
  assert.deepEqual([imported.status, imported.body.succeeded], [200, 2]);
  assert.equal((await ask(`POST /api/projects/${projectId}/files`, files)).body.duplicates, 2);

  const { body: results } = await ask(`GET /api/projects/${projectId}/results`);
  assert.equal(results.count, 2);
  const otdr = results.results.find(({ measType }) => measType === 'OTDR');
  assert.equal(otdr?.cdm.tests[0].testLocations?.[0]?.attributes?.path?.[0], 'Ring');

  const { body: grid } = await ask(`GET /api/projects/${projectId}/grid-data`);
  const headers = grid.csvData.map((cells) => cells.map((cell) => Object.keys(cell)[0]));
  assert.deepEqual(headers[0], headers[1]);

  const outputPath = join(folder, 'reports', 'all.csv');
  const reported = await ask(`POST /api/projects/${projectId}/reports/csv`, { outputPath });
  assert.deepEqual(reported, { status: 200, body: { success: true, filePath: outputPath, resultCount: 2 } });
  const printed = join(folder, 'reports', 'All results (1).PDF');
  const pdf = await ask(`POST /api/projects/${projectId}/reports/pdf`, { outputPath: printed });
  assert.deepEqual(pdf, { status: 200, body: { success: true, filePath: printed } });
  assert.match(await readPdfText(printed), /^Page 1 of 2$/m);
  const [, ...texts] = readFileSync(outputPath, 'utf8').split(/^Test type,/m);
  assert.deepEqual(
    texts.map((text) => /^Project.*|^Building.*/m.exec(text)?.[0]),
    ['Project,Ring', 'Project,Ring'],
  );

  assert.equal((await ask(`DELETE /api/projects/${projectId}`)).status, 200);
  assert.equal((await ask(`POST /api/projects/${projectId}/reports/csv`, { outputPath })).status, 400);
  const { body: left } = await ask('GET /api/projects');
  assert.deepEqual(left.projects.map(({ name }) => name).sort(), [' ', 'My project']);
});

test('requests that fail get the reason', async (t) => {
  const { ask } = await start(t);
  const noPdf = example('Campus-B2_Panel3_Tier1.json');
  const cases = [
    ['GET //api//projects/?x=1', undefined, 200, undefined],
    ['GET /other/projects', undefined, 404, 'Not found'],
    ['GET /api/projects/P', undefined, 404, 'Not found'],
    ['DELETE /api/projects', undefined, 404, 'Not found'],
    ['GET /api/projects/P/files', undefined, 405, 'Method not allowed'],
    ['POST /api/projects/P/files', '{', 400, 'Invalid JSON'],
    ['POST /api/projects/P/files', {}, 400, 'parentId and filePaths[] are required'],
    [
      'POST /api/projects/P/files',
      { parentId: 'P', filePaths: ['a', 7] },
      400,
      'parentId and filePaths[] are required',
    ],
    ['POST /api/projects', { name: 7 }, 400, 'name is required'],
    ['POST /api/projects/P/reports/pdf', {}, 400, 'outputPath is required'],
    ['POST /api/projects/P/reports/pdf', { outputPath: 'none/a.pdf' }, 400, 'No results found in project'],
    ['POST /api/validate/txt', {}, 404, 'Not found'],
    ['POST /api/validate/csv', { actualPath: 'a' }, 400, 'actualPath and referencePath are required'],
    [
      'POST /api/validate/csv',
      { actualPath: 'a', referencePath: 'b', tolerance: 'x' },
      500,
      'tolerance must be a number',
    ],
    ['POST /api/validate/pdf', { actualPath: noPdf, referencePath: noPdf }, 500, 'Invalid PDF structure.'],
  ] as const;
  for (const [request, body, status, error] of cases) {
    const reply = await ask(request, body);
    assert.deepEqual([reply.status, reply.body.error], [status, error], request);
  }
});

test('a caller that disconnects before the answer disturbs nobody', async (t) => {
  const { ask, port, token } = await start(t);
  const head = `POST /api/projects/P/files HTTP/1.1\r\nHost: here\r\nContent-Length: 9\r\nX-Automation-Token: ${token}\r\n\r\n`;
  const caller = connect(port, '127.0.0.1').on('error', () => undefined);
  await new Promise((written) => caller.write(head, written));
  await ask('GET /api/projects');
  caller.resetAndDestroy();
  assert.equal((await ask('GET /api/projects')).status, 200);
});
