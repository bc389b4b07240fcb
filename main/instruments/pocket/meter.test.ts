import assert from 'node:assert/strict';
import { test } from 'node:test';
import { directPort } from '#test/instruments/direct-port';
import { simulatedMeter } from '#test/instruments/simulated-meter';
import { silentHost } from '#test/silent-host';
import { readBuild } from '../../build-settings.ts';
import { clock } from '../clock.ts';
import { openScpiLine } from '../scpi/scpi-line.ts';
import { jobPieces, openMeter } from './meter.ts';

const { log } = silentHost;
const { instruments: build } = readBuild();

async function plug(options?: Parameters<typeof simulatedMeter>[0]) {
  const meter = simulatedMeter(options);
  const port = directPort(meter.instrument);
  const link = await openMeter(port, await openScpiLine(port, log), { clock: clock(100), build, log });
  meter.heard.length = 0;
  return { meter, link };
}

test('files belong to the project that their path begins with', async () => {
  const { link } = await plug({ files: { 'Job1/a.pon': { a: 1 }, 'Job10/b.pon': {}, 'Job1/c.json': {} } });
  assert.deepEqual(await link.getProjects(), ['Job1', 'Job10']);
  assert.deepEqual(
    (await link.getProjectFileList('Job1')).map(({ name }) => name),
    ['a.pon', 'c.json'],
  );
  assert.deepEqual(await link.getProjectFile('Job1', 'a.pon'), { a: 1 });
});

test('firmware can be upgraded from software 3 on', async () => {
  for (const [app, expected] of [
    ['v03.03.03', true],
    ['V2.23.03', false],
    ['1x2.3', false],
    ['3', false],
    ['10-1', true],
  ] as const) {
    const { link } = await plug({ versions: { app, boot: '', radio: '' } });
    assert.equal(link.supportsFeature('firmware'), expected, app);
  }
});

test('a job is cut into pieces that together are the same job', () => {
  const withText = (text: string) => ({ cdm: [], text });
  const textLength = (length: number) => length - JSON.stringify(withText('')).length;
  for (const [length, sizes] of [
    [126, [126]],
    [127, [126, 1]],
  ] as const)
    assert.deepEqual(
      jobPieces(withText('x'.repeat(textLength(length)))).map((piece) => piece.length),
      sizes,
    );
  const difficult = withText(`O'Brien 😀 ${'é😀'.repeat(100)}`);
  const pieces = jobPieces(difficult);
  assert(pieces.every((piece) => !piece.includes("'") && Buffer.from(piece).toString() === piece));
  assert.deepEqual(JSON.parse(pieces.join('')), difficult);
});

test('the pieces of two jobs do not mix, though other questions come between them', async () => {
  const { meter, link } = await plug();
  const job = (name: string) => ({ cdm: [{ name: name.repeat(200) }] });
  await Promise.all([link.sendJobFile(job('a')), link.sendJobFile(job('b')), link.getProjects()]);
  const jobLines = meter.heard.filter((line) => line.includes('JOB'));
  const kinds = jobLines.map((line) => /CNT \d|CHNK \d/.exec(line)?.[0]);
  assert.deepEqual(
    kinds,
    [...Array(2)].flatMap(() => ['CNT 2', 'CHNK 1', 'CHNK 2']),
  );
});
