import { join } from 'node:path';
import { test } from 'node:test';
import { TestProgram } from './program.ts';

test('a corrected setting is stored, and what was measured per kilometre follows the length', async () => {
  const program = await TestProgram.start();
  /** Opens the editor of a setting, replaces its text and saves with the keyboard. */
  const correct = async (setting: string, text: string) => {
    const { page } = program;
    await page.click('tab', /Configuration/);
    await page.evaluate(`[...document.querySelectorAll('app-config-section dl > div')]
      .find((row) => row.textContent.startsWith('${setting}')).querySelector('button').click()`);
    await page.fill('textbox', setting, text);
    await page.press('Enter');
    await page.see(text);
    await page.until('the editor to close', async () => !(await page.find('textbox', setting)).length);
  };
  try {
    await program.importExamples('Harbour-MillLane_F08');
    await correct('Cable ID', 'C-999');
    await program.restart();
    const { page } = program;
    await page.click('gridcell', 'C-204 F08');
    await page.click('tab', /Configuration/);
    await page.see('C-999');

    await page.dropFiles([join(import.meta.dirname, '../examples/Kirkbrae-Millbank_F12.pmd')], 'gridcell', 'C-204 F08');
    await page.see('Completed');
    await page.click('button', 'Ok');
    await page.click('gridcell', 'EG-0412 F12');
    await page.resize(2000, 900); // the grid draws only the columns in view
    await page.see('0.056');
    await correct('Fiber Length', '10');
    await page.see('0.115'); // ps/√km
  } finally {
    await program.close();
  }
});
