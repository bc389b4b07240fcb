/**
 * Returns the rows of a test; none when they are missing. Documents are hardly checked when they are stored, so this
 * throws when the rows aren't a list: then the document is damaged, and showing nothing would hide that.
 */
export function rowsOf<Row>(list: readonly Row[] | null | undefined): readonly Row[] {
  if (list && !Array.isArray(list)) throw new TypeError('The results of this test are no list');
  return list ?? [];
}
