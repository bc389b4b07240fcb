import { applyUserValues, rehydrateCdmFor1_8, type CDM } from '#cdm';
import type { ResultWithPath } from '#bridge/db';
import { fileNameOf } from '#kit/files/file-name';

/**
 * Decodes the document of a stored result. Values that the user has set replace those of the instrument. Returns a new
 * object each time, or undefined when the result was read without its document.
 */
export function decodeResult(result: ResultWithPath): CDM | undefined {
  const data = result._attachments?.['json']?.data;
  if (!data) return undefined;
  try {
    const cdm = rehydrateCdmFor1_8(JSON.parse(new TextDecoder().decode(data)) as CDM);
    cdm.tests[0].description ||= result.name && fileNameOf(result.name);
    return applyUserValues(cdm, result);
  } catch (error) {
    console.error('The result could not be read:', error); // this message is for developers
    throw new Error($localize`The measurements of this result are damaged and can't be shown.`, { cause: error });
  }
}
