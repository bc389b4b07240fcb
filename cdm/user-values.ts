import type { CDM } from './document.ts';

/** What a stored result has beside its document: values that the user has set, and where it stands. */
export interface UserValues {
  _id: string;
  location?: string;
  site?: string;
  operator?: string;
  /** Names of the nodes above it, from the project down. */
  path?: readonly string[];
}

/** Puts the user's values in place of the instrument's, in the document itself. */
export function applyUserValues(cdm: CDM, result: UserValues): CDM {
  const technician = cdm.workflow?.techInfo?.techId || cdm.assetInfo?.techId || '--';
  cdm.workflow = { ...cdm.workflow, techInfo: { ...cdm.workflow?.techInfo, techId: result.operator || technician } };

  const [test] = cdm.tests;
  if (test) {
    const [place, ...otherPlaces] = test.testLocations ?? [];
    const label = result.location || place?.label || '--';
    test.testLocations = [{ ...place, label, attributes: { ...place?.attributes, path: result.path } }, ...otherPlaces];
    const site = result.site || test.site || '--';
    for (const each of cdm.tests) each.site = site;
  }
  cdm._docId = result._id;
  return cdm;
}
