import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { test } from 'node:test';
import { schemaFiles } from './config-schemas.ts';

test('the schema files are those that the tool writes', async () => {
  for (const [key, file] of Object.entries(schemaFiles)) {
    const written = await readFile(new URL(`../assets/test-config-schemas/${key}.json`, import.meta.url), 'utf8');
    assert.deepEqual(JSON.parse(written), JSON.parse(JSON.stringify(file)), `run tools/config-schemas.ts for ${key}`);
  }
});
