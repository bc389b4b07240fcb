import assert from 'node:assert/strict';
import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { reportFiles } from './report-files.ts';

test('a report run writes into its folder only, and deletes only what it wrote', async () => {
  const directory = await mkdtemp(join(tmpdir(), 'lumatrace-reports-'));
  const buffer = Buffer.from('%PDF-');
  const files = reportFiles({ chooseFolder: async () => directory });
  await writeFile(join(directory, 'own.txt'), '');
  const path = await files.saveFileToDirectory({ directory, filename: 'a.pdf', buffer });
  for (const filename of ['../b.pdf', '..', ''])
    await assert.rejects(files.saveFileToDirectory({ directory, filename, buffer }), /Invalid file name/);
  await assert.rejects(files.deleteFile(join(directory, 'own.txt')));
  await files.deleteFile(path);
  assert.deepEqual(await readdir(directory), ['own.txt']);
  await rm(directory, { recursive: true });
});
