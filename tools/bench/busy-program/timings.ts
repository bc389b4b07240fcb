import type { Page } from '#test/page';
import { median } from '../figures.ts';

const FRAME = 'new Promise(requestAnimationFrame)';

/** Milliseconds from what a user does until its answer, an expression asked at every frame, has been drawn. */
export const answerMs = (page: Page, action: string, answer: string) =>
  page.evaluate<number>(`(async () => {
    const start = performance.now();
    ${action};
    while (!(${answer})) {
      await ${FRAME};
      if (performance.now() - start > 20_000) throw new Error(${JSON.stringify(`No answer to ${action}`)});
    }
    await ${FRAME};
    return performance.now() - start;
  })()`);

/** What the page takes to copy 30,000 rows through JSON: half of what their way from the host costs at least. */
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
