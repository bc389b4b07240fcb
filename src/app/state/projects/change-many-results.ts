import { errorText } from '#kit/text/error-text';
import { inSlices, type Watch } from '#kit/work/in-slices';
import type { ChangesToShow } from './stored-changes.ts';

/**
 * Changes many results, a thousand at a time. The screens reload only once, at the end. When a slice fails, the run
 * ends, and the error says how many results were done.
 */
export async function changeManyResults<Result>(
  { asOneChange }: ChangesToShow,
  results: readonly Result[],
  changeSlice: (slice: readonly Result[]) => Promise<unknown>,
  watch?: Watch,
): Promise<void> {
  let done = 0;
  const changeAndCount = async (slice: readonly Result[]) => {
    await changeSlice(slice);
    done += slice.length;
  };
  try {
    await asOneChange(() => inSlices(results, changeAndCount, watch));
  } catch (error) {
    if (!done) throw error;
    const reason = errorText(error);
    throw new Error(
      $localize`${reason}:reason: Before that, ${done}:done: of ${results.length}:total: results were done.`,
    );
  }
}
