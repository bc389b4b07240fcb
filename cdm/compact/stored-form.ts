import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult, OtdrNode, RawResult } from '../results/otdr.ts';
import { rawResultByIndex, rawResultByWavelength, refrIndexOf, type RawResultChoice } from './rehydrate.ts';

/**
 * Returns the measured results whose traces needn't be stored, because they are rebuilt when the document is read. The
 * trace of a loss profile is stored: there is no compressed one to rebuild it from.
 */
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
    // a second result with the same wavelength could get the trace of the first
    const isOwn = raw.wavelengthNm === result.wavelengthNm && !usedTraces.has(raw);
    usedTraces.add(raw);
    return isOwn || result.traceFromInstrument;
  });
}

/**
 * Returns whether a member is rebuilt when the document is read. An edited event table isn't, because `events` can't
 * hold all of its values.
 */
const isRebuilt = (member: string, { events, eventsEdited, lzViewData }: MeasuredResult) =>
  member === 'trace' ||
  member === 'traceFromInstrument' ||
  (member === 'keyEvents' && Boolean(lzViewData)) ||
  (member === 'eventsDetailed' && Array.isArray(events) && !eventsEdited);

/**
 * Makes a replacer for `JSON.stringify` that leaves out the members that are rebuilt when the document is read. It
 * knows the objects of this document, so it doesn't work for a copy. Returns undefined when there is nothing to leave
 * out, because any replacer slows down the writing of long traces.
 */
export function makeCompact1_8Replacer(cdm: CDM) {
  const compactable: ReadonlySet<unknown> = compactableResults(cdm);
  if (!compactable.size) return undefined;
  return function leaveOutRebuilt(_member: string, value: unknown) {
    return compactable.has(value) ? withoutRebuilt(value as MeasuredResult) : value;
  };
}

/** Copies a result without the members that can be rebuilt. Reading a rebuilt `trace` would build its points. */
function withoutRebuilt(result: MeasuredResult) {
  const kept = Object.keys(result).filter((member) => !isRebuilt(member, result));
  return Object.fromEntries(kept.map((member) => [member, result[member as keyof MeasuredResult]]));
}

/** Makes `JSON.stringify` leave out `trace`, `eventsDetailed` and `keyEvents`, even if they can't be rebuilt. */
export const compact1_8Replacer = (member: string, value: unknown) =>
  ['trace', 'eventsDetailed', 'keyEvents'].includes(member) ? undefined : value;

/** Returns a copy of a document as it is stored. It is small, because it has no traces that can be rebuilt. */
export const storedForm = <Document extends CDM>(cdm: Document): Document =>
  JSON.parse(JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
