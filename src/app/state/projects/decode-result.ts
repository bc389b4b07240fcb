import { rehydrateCdmFor1_8, type CDM } from '#cdm';
import type { ResultWithPath } from '#bridge/db';

/**
 * The document of a stored result in its full form, with what the user has set himself in place of the instrument's
 * values. A new object each time; nothing when the result came without its document.
 */
export function decodeResult(result: ResultWithPath): CDM | undefined {
  const data = result._attachments?.['json']?.data;
  if (!data) return undefined;
  const cdm = rehydrateCdmFor1_8(JSON.parse(new TextDecoder().decode(data)) as CDM);
  const [test] = cdm.tests;

  const technician = cdm.workflow?.techInfo?.techId || cdm.assetInfo?.techId || '--';
  cdm.workflow = { ...cdm.workflow, techInfo: { ...cdm.workflow?.techInfo, techId: result.operator || technician } };

  const [place, ...otherPlaces] = test.testLocations ?? [];
  const label = result.location || technician;
  test.testLocations = [{ ...place, label, attributes: { ...place?.attributes, path: result.path } }, ...otherPlaces];

  test.description ||= result.name?.split(/[/\\]/).at(-1);
  const site = result.site || test.site || '--';
  for (const each of cdm.tests) each.site = site;
  cdm._docId = result._id;
  return cdm;
}
