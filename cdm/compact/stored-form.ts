import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult, OtdrNode, RawResult } from '../results/otdr.ts';
import { rawResultByIndex, rawResultByWavelength, refrIndexOf, type RawResultChoice } from './rehydrate.ts';

/** Returns the measured results whose traces reading can rebuild. It can't rebuild the trace of a loss profile. */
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
 * Returns whether reading can rebuild a member. It can't rebuild an edited event table, because `events` can't hold all
 * of its values.
 */
const isRebuilt = (member: string, { events, eventsEdited, lzViewData }: MeasuredResult) =>
  member === 'trace' ||
  member === 'traceFromInstrument' ||
  (member === 'keyEvents' && Boolean(lzViewData)) ||
  (member === 'eventsDetailed' && Array.isArray(events) && !eventsEdited);

/**
 * Makes a replacer for `JSON.stringify` that leaves out what reading can rebuild. It works only for this document, not
 * for a copy. Returns undefined when there is nothing to leave out, because any replacer slows down the writing of long
 * traces.
 */
export function makeCompact1_8Replacer(cdm: CDM) {
  const compactable: ReadonlySet<unknown> = compactableResults(cdm);
  if (!compactable.size) return undefined;
  return function leaveOutRebuilt(_member: string, value: unknown) {
    return compactable.has(value) ? withoutRebuilt(value as MeasuredResult) : value;
  };
}

/** Never reads a rebuilt `trace`, because that would build its points. */
function withoutRebuilt(result: MeasuredResult) {
  const kept = Object.keys(result).filter((member) => !isRebuilt(member, result));
  return Object.fromEntries(kept.map((member) => [member, result[member as keyof MeasuredResult]]));
}

/** A replacer that leaves out the same members, but doesn't check whether they can be rebuilt. */
export const compact1_8Replacer = (member: string, value: unknown) =>
  ['trace', 'eventsDetailed', 'keyEvents'].includes(member) ? undefined : value;

/** Returns a copy of a document in the form in which it is stored. Send this where the long traces aren't needed. */
export const storedForm = <Document extends CDM>(cdm: Document): Document =>
  JSON.parse(JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
