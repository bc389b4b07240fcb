import { naturalOrder } from '#kit/text/compare';

type Compare = (one: unknown, other: unknown) => number;

/**
 * Puts rows without a value last in both directions. For a descending order the grid reverses the returned number, so
 * it is reversed here too.
 */
function missingLast(compare: Compare) {
  return function compareValues(
    one: unknown,
    other: unknown,
    _row?: unknown,
    _otherRow?: unknown,
    isDescending = false,
  ): number {
    const missing = Number(one === undefined) - Number(other === undefined);
    if (missing) return isDescending ? -missing : missing;
    return one === other ? 0 : compare(one, other);
  };
}

/** Compares numbers and times. */
export const byValue = missingLast((one, other) => ((one as number) < (other as number) ? -1 : 1));

/** Compares texts. */
export function byText(locale: string) {
  const compare = naturalOrder(locale);
  return missingLast((one, other) => compare(String(one), String(other)));
}
