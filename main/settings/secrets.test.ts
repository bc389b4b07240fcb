import assert from 'node:assert/strict';
import { mkdtemp, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { openSecrets } from './secrets.ts';

test('a secret opens in the next run of the same user only', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'lumatrace-secrets-'));
  const sealed = openSecrets(folder).seal('tökén');
  assert.equal(openSecrets(folder).open(sealed), 'tökén');
  assert.equal(openSecrets(join(folder, 'other')).open(sealed), undefined);
  assert.equal(openSecrets(folder).open('tökén'), undefined);
  if (process.platform !== 'win32') assert.equal((await stat(join(folder, 'secrets.key'))).mode & 0o77, 0);
  await rm(folder, { recursive: true });
});
