import assert from 'node:assert/strict';
import { test } from 'node:test';
import { TestProgram } from './program.ts';

test('files become results that can be read and corrected, and are still there after a restart', async () => {
  const program = await TestProgram.start();
  try {
    const { page } = program;
    await program.createProject('Eastgate Ring');
    await page.click('button', 'Add Child');
    await page.fill('textbox', 'My Folder', 'EG-0412');
    await page.press('Enter');
    await page.click('treeitem', 'EG-0412');
    await page.see('They are added to EG-0412');

    await program.importExamples();

    await page.resize(1200, 500); // not all rows fit
    const selected = `document.querySelector('.ag-row-selected')`;
    await page.until('the focus', () => page.evaluate(`${selected}.contains(document.activeElement)`));
    for (const index of [1, 2, 3, 4]) {
      await page.press('ArrowDown');
      await page.until('the next result', () => page.evaluate(`${selected}.getAttribute('row-index') === '${index}'`));
    }
    assert.equal(await page.evaluate(`${selected}.closest('.ag-grid-viewport').scrollTop`), 0);
    await page.click('button', 'Stacked'); // the table becomes too low for the selected row
    await page.until('the selected row', () => page.evaluate(`${selected}.closest('.ag-grid-viewport').scrollTop > 0`));
    await page.click('button', 'Side by side');

    await page.click('gridcell', 'D-14 F03', { count: 2 });
    await page.press('Control+a');
    await page.type('D-14 F04');
    await page.press('Enter');
    await page.see('D-14 F04');
    await page.press('Delete'); // would delete the whole result, so the program asks
    await page.click('button', 'Cancel');

    const isAbove = async (upper: string, lower: string) =>
      (await page.placeOf('gridcell', upper)).y < (await page.placeOf('gridcell', lower)).y;
    assert(await isAbove('N-17 F11', 'D-14 F04'), 'the newest result comes first');
    await page.click('columnheader', 'Label');
    await page.until('the order of labels', () => isAbove('D-14 F04', 'N-17 F11'));
    assert.doesNotMatch(await page.text(), /Label cannot be empty/);
    await page.press('ArrowDown'); // from the header to the first row
    await page.until('the first result', () => page.evaluate(`${selected}.getAttribute('row-index') === '0'`));
    await page.press('ArrowUp');

    await page.press('Control+Enter'); // opens the filter of that column
    await page.see('Contains');
    await page.type('panel 3');
    await page.seeNoMore('C-204 F08');
    await page.see(/Hidden by filters: \d+/);
    await page.press('Escape');
    await page.click('gridcell', 'Tier 1');
    await page.see('Power Reference Time');
    await page.see(/Hidden by filters: \d+/); // the type has other columns, but the filtered one stays
    await page.click('button', 'Remove filters');
    await page.see('C-204 F08');

    await program.restart(); // the same folder is open again
    await program.page.see('D-14 F04');
    assert.doesNotMatch(await program.page.text(), /D-14 F03/);

    await program.page.click('gridcell', 'D-14 F04', { count: 2 });
    await program.page.press('Control+a');
    await program.page.type('D-14 ');
    await program.page.evaluate(`document.hasFocus = () => false;
      document.activeElement.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
      delete document.hasFocus`); // the user looks at another window
    await program.page.type('F05');
    await program.page.click('treeitem', 'Eastgate Ring'); // leaving the field stores it too
    await program.page.see('D-14 F05');
  } finally {
    await program.close();
  }
});
