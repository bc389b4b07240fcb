import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult, OtdrResults } from '../results/otdr.ts';

/** Measured results of a document whose traces can be rebuilt from compressed ones. A loss profile's can't. */
function compactableResults(cdm: CDM): ReadonlySet<MeasuredResult> {
  return new Set(
    anyTestsOf(cdm)
      .filter((test) => test?.schemaVersion === '1.8.0')
      .map((test) => test?.results?.data)
      .flatMap((data) => [data?.otdrResults, data?.ravlSeqTests?.OTDR?.results?.data?.otdrResults])
      .flatMap(compactableIn),
  );
}

function compactableIn(node: OtdrResults | undefined): readonly MeasuredResult[] {
  const { measuredResults = [], rawResults = [] } = node ?? {};
  const compressed = rawResults.filter((entry) => entry?.traceYValuesdB != null);
  if (compressed.length === 1) return measuredResults;
  const wavelengths = new Set(compressed.map((entry) => entry.wavelengthNm));
  return measuredResults.filter((result) => wavelengths.has(result.wavelengthNm));
}

/** Edited events are kept: the stored list can't say all that the user may have changed. */
const isRebuilt = (member: string, holder: MeasuredResult) =>
  member === 'trace' || member === 'keyEvents' || (member === 'eventsDetailed' && !holder.eventsEdited);

/**
 * For `JSON.stringify`: leaves out what reading rebuilds, where it can. Serves only the very document that it was made
 * for; undefined where nothing is left out, since any filter slows the writing of long traces.
 */
export function makeCompact1_8Replacer(cdm: CDM) {
  const compactable: ReadonlySet<unknown> = compactableResults(cdm);
  if (!compactable.size) return undefined;
  return function (this: MeasuredResult, member: string, value: unknown) {
    return isRebuilt(member, this) && compactable.has(this) ? undefined : value;
  };
}

/** The same without looking whether a trace can be rebuilt. */
export const compact1_8Replacer = (member: string, value: unknown) => (isRebuilt(member, {}) ? undefined : value);

/** A copy as it is stored, to send where the long traces aren't needed. */
export const storedForm = <Document extends CDM>(cdm: Document): Document =>
  JSON.parse(JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
