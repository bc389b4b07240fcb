import type { Page } from '#test/page';
import { median } from '../figures.ts';

const FRAME = 'new Promise(requestAnimationFrame)';

/**
 * Returns the milliseconds from a user's action until its effect has been drawn. `isDone` is an expression that becomes
 * true with the effect. It is checked in every frame.
 */
export const responseMs = (page: Page, action: string, isDone: string) =>
  page.evaluate<number>(`(async () => {
    const start = performance.now();
    ${action};
    while (!(${isDone})) {
      await ${FRAME};
      if (performance.now() - start > 20_000) throw new Error(${JSON.stringify(`No response to ${action}`)});
    }
    await ${FRAME};
    return performance.now() - start;
  })()`);

/**
 * Returns the time that the page takes to copy 30,000 rows through JSON. Getting them from the host takes at least
 * twice as long.
 */
export const copyRowsMs = async (page: Page) => {
  const times = await page.evaluate<number[]>(`(() => {
    const rows = Array.from({ length: 30_000 }, (_, id) => ({ id, name: 'Fibre ' + id, text: 'x'.repeat(300) }));
    return Array.from({ length: 5 }, () => {
      const start = performance.now();
      JSON.parse(JSON.stringify(rows));
      return performance.now() - start;
    });
  })()`);
  return median(times);
};
