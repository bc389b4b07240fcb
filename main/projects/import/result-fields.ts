import type { CDM } from '#cdm';
import type { ResultDocument } from '#bridge/db';

/** The fields of a stored result that come from its document. */
export type ResultFields = Omit<ResultDocument, '_id' | '_rev' | 'name' | 'projectId' | 'parent' | 'ancestors'>;

export function resultFields({ tests: [test], assetInfo }: CDM): ResultFields {
  const { status, testTime } = test.results;
  return {
    type: 'result',
    measType: test.type,
    measTypeLabel: test.label,
    testTime,
    status,
    location: test.testLocations?.length ? test.testLocations[0]?.label : testTime,
    device: assetInfo.model,
    serialNo: assetInfo.uniqueId,
    site: test.site,
    wavelength: wavelengthOf(test),
  };
}

/**
 * Returns the wavelength of an OTDR result, since two results can differ by it alone. The schema doesn't check its
 * type, but the store can only search for texts and numbers.
 */
function wavelengthOf(test: CDM['tests'][0]): number | string {
  if (test.type !== 'OTDR') return '';
  const measured = test.results.data.otdrResults?.measuredResults?.[0];
  const wavelength: unknown = measured?.wavelengthNm ?? measured?.wavelength;
  return typeof wavelength === 'number' || typeof wavelength === 'string' ? wavelength : '';
}
