import assert from 'node:assert/strict';
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { test } from 'node:test';
import { fileURLToPath } from 'node:url';
import { TestProgram } from './program.ts';

const examples = fileURLToPath(new URL('../examples/', import.meta.url));

test('a day of files becomes results that are read, corrected and still there after a restart', async () => {
  const program = await TestProgram.start();
  try {
    const files = (await readdir(examples)).map((name) => join(examples, name));
    await program.page.dropFiles(files, 'heading', 'Drop result files here');
    await program.page.see('Completed');
    await program.page.click('button', 'Ok');

    await program.page.click('gridcell', 'D-14 F03', { count: 2 });
    await program.page.press('Control+a');
    await program.page.type('D-14 F04');
    await program.page.press('Enter');
    await program.page.see('D-14 F04');

    await program.page.click('gridcell', 'Tier 1');
    await program.page.see('Power Reference Time');

    await program.restart();
    await program.page.see('D-14 F04');
    assert.doesNotMatch(await program.page.text(), /D-14 F03/);
  } finally {
    await program.close();
  }
});
