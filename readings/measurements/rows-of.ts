/**
 * The rows that a test holds. Documents are hardly checked: one whose results are no list is damaged, and its readers
 * say so instead of showing nothing.
 */
export function rowsOf<Row>(list: readonly Row[] | null | undefined): readonly Row[] {
  if (list && !Array.isArray(list)) throw new TypeError('The results of this test are no list');
  return list ?? [];
}
