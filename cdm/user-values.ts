import type { CDM } from './document.ts';

/** What is stored beside a result document: values that the user has set, and where the result is in its project. */
export interface UserValues {
  _id: string;
  location?: string;
  site?: string;
  operator?: string;
  /** Names of the nodes above the result, from the project down. */
  path?: readonly string[];
}

/** Replaces the instrument's values by those of the user, in the document itself. */
export function applyUserValues(cdm: CDM, result: UserValues): CDM {
  const technician = cdm.workflow?.techInfo?.techId || cdm.assetInfo?.techId || '--';
  cdm.workflow = { ...cdm.workflow, techInfo: { ...cdm.workflow?.techInfo, techId: result.operator || technician } };

  const [first] = cdm.tests;
  if (first) {
    const [location, ...otherLocations] = first.testLocations ?? [];
    const label = result.location || location?.label || '--';
    const attributes = { ...location?.attributes, path: result.path };
    first.testLocations = [{ ...location, label, attributes }, ...otherLocations];
    const site = result.site || first.site || '--';
    for (const test of cdm.tests) test.site = site;
  }
  cdm._docId = result._id;
  return cdm;
}
