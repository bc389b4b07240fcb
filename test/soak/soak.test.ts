import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { killRounds } from './kill-rounds.ts';

test('acknowledged changes survive when the program is killed; `npm run soak` does this hundreds of times', async (t) => {
  const folder = mkdtempSync(join(tmpdir(), 'soak-'));
  t.after(() => rmSync(folder, { recursive: true }));
  await killRounds(folder, 3);
});
