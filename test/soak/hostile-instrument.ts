// Imports from a simulated instrument that sends far too much, and checks the memory that this takes.
import assert from 'node:assert/strict';
import { simulatedBench } from '#test/instruments/simulated-bench';
import { Sockets } from '#test/instruments/sockets';
import { TestProgram } from '../program.ts';
import { checkMemory } from './check-memory.ts';
import { largeResult } from './large-result.ts';

const MB = 2 ** 20;

/**
 * The contents of each file and how its import must end. The contents come in pieces, so that this process never holds
 * all of them.
 */
const files = new Map<string, [pieces: Iterable<string | Uint8Array>, outcome: string]>([
  ['a line without end', [repeated('x', 300), 'The answer of the instrument is too large']],
  ['millions of values', [millionsOfValues(), 'The answer of the instrument is too large']],
  ['large pictures', [largeResult(), 'done']],
]);

function* repeated(text: string, megabytes: number) {
  const piece = Buffer.alloc(MB, text);
  for (let part = 0; part < megabytes; part++) yield piece;
}

function* millionsOfValues() {
  yield '[';
  yield* repeated('{}, ', 120);
  yield '0]';
}

const sockets = await Sockets.open();
const program = await TestProgram.start({ sockets: sockets.folder });
const { page } = program;
try {
  await program.createProject('Yard');
  const bench = simulatedBench({ files: Object.fromEntries([...files.keys()].map((name) => [`Yard/${name}`, ' '])) });
  bench.before = async (line, socket) => {
    for (const [name, [pieces]] of files)
      if (line.includes(`READ? 'Yard/${name}'`)) for (const piece of pieces) await socket.say(piece);
  };
  await page.click('button', 'Instrument');
  await sockets.plug('0805-B1', bench.instrument);
  await page.click('gridcell', 'Yard');
  await page.see('large pictures');
  await page.click('checkbox', 'Column with Header Selection'); // selects all files
  await page.click('button', 'Import');
  const statuses = () =>
    page.evaluate<string[]>(
      `[...document.querySelectorAll('mat-dialog-container [col-id=status].ag-cell')].map((cell) => cell.textContent)`,
    );
  while ((await statuses()).includes('--')) await new Promise((resolve) => setTimeout(resolve, 200));
  const names = [...files.keys()].sort();
  assert.deepEqual(
    await statuses(),
    names.map((name) => files.get(name)?.[1]),
  );
  await checkMemory('an instrument said too much', program);
} finally {
  await program.close();
  await sockets.close();
}
