import { after, before, test } from 'node:test';
import { fileURLToPath } from 'node:url';
import { TestProgram } from './program.ts';

const result = fileURLToPath(new URL('../examples/Harbour-MillLane_F07_1310.sor', import.meta.url));
let program: TestProgram;
before(async () => (program = await TestProgram.start()));
after(() => program.close());

async function importResult() {
  await program.page.dropFiles([result], 'heading', 'Drop result files here');
  await program.page.see('Completed');
  await program.page.click('button', 'Ok');
  await program.page.placeOf('gridcell', 'C-204 F07');
}
const seeOrder = (left: string, right: string) =>
  program.page.until(`${left} before ${right}`, async () => {
    const { x } = await program.page.placeOf('columnheader', left);
    return x < (await program.page.placeOf('columnheader', right)).x;
  });

test('columns stay where the user has put them, in each project by itself', async () => {
  await importResult();
  const status = await program.page.placeOf('columnheader', 'Status');
  await program.page.drag(await program.page.placeOf('columnheader', 'Test'), { x: status.x - 10, y: status.y });
  await seeOrder('Test', 'Status');

  await program.page.click('button', 'New');
  await program.page.fill('textbox', 'Project Name', 'Other');
  await program.page.press('Enter');
  await program.page.see('They are added to Other');
  await importResult();
  await seeOrder('Status', 'Test');

  await program.restart();
  await program.page.click('treeitem', 'My project');
  await seeOrder('Test', 'Status');
});
