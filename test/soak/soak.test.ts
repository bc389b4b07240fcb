import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { killRounds } from './kill-rounds.ts';

test('what was acknowledged is there after the program was killed; `npm run soak` does it hundreds of times', async (t) => {
  const folder = mkdtempSync(join(tmpdir(), 'soak-'));
  t.after(() => rmSync(folder, { recursive: true }));
  await killRounds(folder, 3);
});
