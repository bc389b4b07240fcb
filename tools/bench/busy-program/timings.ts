import type { Page } from '#test/page';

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
export const copyRowsMs = (page: Page) =>
  page.evaluate<number>(`(() => {
    const rows = Array.from({ length: 30_000 }, (_, id) => ({ id, name: 'Fibre ' + id, text: 'x'.repeat(300) }));
    const times = Array.from({ length: 5 }, () => {
      const start = performance.now();
      JSON.parse(JSON.stringify(rows));
      return performance.now() - start;
    });
    return times.sort((one, other) => one - other)[2];
  })()`);

export const median = (times: readonly number[]) => [...times].sort((one, other) => one - other)[times.length >> 1]!;

/** Prints each figure beside its yardstick and what is wanted. */
export function printer(yardstick: string, yardstickMs: number) {
  console.log(`${yardstick.padEnd(52)} ${yardstickMs.toFixed(0).padStart(5)} ms  the yardstick`);
  return (what: string, ms: number, wantedMs: number) => {
    const ratio = (ms / yardstickMs).toFixed(1);
    console.log(
      `${what.padEnd(52)} ${ms.toFixed(0).padStart(5)} ms  ${ratio.padStart(5)} of it (wanted: ${wantedMs} ms)`,
    );
  };
}
