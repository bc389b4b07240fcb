import type { ResultsGridRow } from '#cdm';
import { NoResults } from '../report-problem.ts';
import type { OutputFile, Work } from '../report-kind.ts';

/** Returns the rows of a file. Results that were deleted meanwhile are counted as skipped. */
export async function foundRows({ resultIds }: OutputFile, { rows, skip }: Work): Promise<ResultsGridRow[]> {
  const byId = new Map((await rows()).map((row) => [row.id, row]));
  const found = resultIds.flatMap((id) => byId.get(id) ?? []);
  if (resultIds.length && !found.length) throw new NoResults();
  for (const id of resultIds) if (!byId.has(id)) skip(id, 'It is gone');
  return found;
}
