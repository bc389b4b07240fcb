import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult, OtdrNode, RawResult } from '../results/otdr.ts';
import { rawResultByIndex, rawResultByWavelength, refrIndexOf, type RawResultChoice } from './rehydrate.ts';

/** Measured results of a document whose traces come back when it is read. That of a loss profile doesn't. */
function compactableResults(cdm: CDM): ReadonlySet<MeasuredResult> {
  return new Set(
    anyTestsOf(cdm).flatMap((test) => [
      ...(test?.schemaVersion === '1.8.0' ? compactableIn(test, rawResultByWavelength) : []),
      ...(test?.type === 'ravlin' ? compactableIn(test.results?.data?.ravlSeqTests?.OTDR, rawResultByIndex) : []),
    ]),
  );
}

function compactableIn(node: OtdrNode | undefined, rawResultOf: RawResultChoice): readonly MeasuredResult[] {
  const { measuredResults, rawResults } = node?.results?.data?.otdrResults ?? {};
  const usedTraces = new Set<RawResult>();
  return (measuredResults ?? []).filter((result, index) => {
    const raw = rawResultOf(rawResults ?? [], result, index);
    if (!raw || raw.traceYValuesdB == null || !refrIndexOf(node, result)) return false;
    /** A second result of one wavelength may read the trace of the first. */
    const isOwn = raw.wavelengthNm === result.wavelengthNm && !usedTraces.has(raw);
    usedTraces.add(raw);
    return isOwn || result.traceFromInstrument;
  });
}

/** Each working member has a stored one to come from; edited events are kept, since the stored list can't say it all. */
const isRebuilt = (member: string, { events, eventsEdited, lzViewData }: MeasuredResult) =>
  member === 'trace' ||
  member === 'traceFromInstrument' ||
  (member === 'keyEvents' && Boolean(lzViewData)) ||
  (member === 'eventsDetailed' && Array.isArray(events) && !eventsEdited);

/**
 * For `JSON.stringify`: leaves out what reading rebuilds, where it can. Serves only the very document that it was made
 * for; undefined where nothing is left out, since any filter slows the writing of long traces.
 */
export function makeCompact1_8Replacer(cdm: CDM) {
  const compactable: ReadonlySet<unknown> = compactableResults(cdm);
  if (!compactable.size) return undefined;
  return function leaveOutRebuilt(_member: string, value: unknown) {
    return compactable.has(value) ? withoutRebuilt(value as MeasuredResult) : value;
  };
}

/** Never reads a rebuilt `trace`, whose points are made only when it is first read. */
function withoutRebuilt(result: MeasuredResult) {
  const kept = Object.keys(result).filter((member) => !isRebuilt(member, result));
  return Object.fromEntries(kept.map((member) => [member, result[member as keyof MeasuredResult]]));
}

/** The same without looking whether anything can be rebuilt. */
export const compact1_8Replacer = (member: string, value: unknown) =>
  ['trace', 'eventsDetailed', 'keyEvents'].includes(member) ? undefined : value;

/** A copy as it is stored, to send where the long traces aren't needed. */
export const storedForm = <Document extends CDM>(cdm: Document): Document =>
  JSON.parse(JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
