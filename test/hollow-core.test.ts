import { after, before, test } from 'node:test';
import { TestProgram } from './program.ts';

let program: TestProgram;
before(async () => {
  program = await TestProgram.start();
  await program.importExamples('Harbour-Lighthouse');
});
after(() => program.close());

async function merge(command: string) {
  const { page } = program;
  await page.click('gridcell', 'HC-02 F03');
  await page.press('Control+a');
  await page.click('menuitem', 'Test Results');
  await page.click('menuitem', command);
}

test('both ends of a hollow-core link become a loss profile, which is selected and stays', async () => {
  const { page } = program;
  await merge('HCF Merge');
  await page.see('Completed: 1 of 1 files merged successfully');
  await page.click('button', 'Ok');
  await page.see('LP_HC-02_F03_A-B_1550_');
  await page.see('1550nm B->A');
  await page.click('tab', 'Events');
  await page.see(/1\s+0\.000[^]*5\s+11\.9\d\d/);

  await program.restart();
  await program.page.see('LP_HC-02_F03_A-B_1550_');
});

test('the bulk merge leaves loss profiles alone and merges once more what is selected', async () => {
  const { page } = program;
  await merge('Bulk HCF Merge');
  await page.see(/Pairs found:\s+1\s+· without a match:\s+0/);
  await page.click('button', 'HCF Merge Matches');
  await page.see(/1 merged · 0 failed · 0 skipped/);
});
