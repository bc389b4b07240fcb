import { resolveCdmPath, type CDM } from '#cdm';

const DIRECTION = 'tests[0].results.data.otdrResults.measuredResults[0].direction';

/** The heading of a result. The verdict of its grid row counts; without one, that of its first test. */
export function resultTitle(cdm: CDM, rowStatus: string | undefined) {
  const [{ label, results }] = cdm.tests;
  const isLossProfile = label === 'loss profile';
  const isUnjudged = isLossProfile || resolveCdmPath(cdm, DIRECTION) === 'BiDi';
  return {
    label: isLossProfile ? 'Loss Profile' : label,
    status: (rowStatus || (isUnjudged ? 'none' : results.status)).toUpperCase(),
  };
}
