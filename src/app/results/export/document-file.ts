import { isLossProfile, type CDM, type ResultsGridRow } from '#cdm';

export const isOtdrFamily = ({ TestId }: Pick<ResultsGridRow, 'TestId'>) =>
  ['OTDR', 'RVLN', 'RAVLIN'].includes(TestId.toUpperCase());

/** The file in which a result's document is exported. A loss profile goes by its description. */
export function documentFileName(row: ResultsGridRow, document: CDM): string {
  const description = isOtdrFamily(row) && isLossProfile(row.Test.toLowerCase()) && document.tests[0].description;
  return `${description || `${row.Test}-${row.Timestamp.replaceAll(':', '_')}-${row.id}`}.json`;
}
