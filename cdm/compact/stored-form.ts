import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult, OtdrNode } from '../results/otdr.ts';
import { rebuiltTrace } from './rebuilt-trace.ts';
import { refrIndexOf } from './rehydrate.ts';

/** Measured results of a document whose traces come back when it is read. That of a loss profile doesn't. */
function compactableResults(cdm: CDM): ReadonlySet<MeasuredResult> {
  return new Set(
    anyTestsOf(cdm)
      .filter((test) => test?.schemaVersion === '1.8.0')
      .flatMap((test) => [test, test?.results?.data?.ravlSeqTests?.OTDR])
      .flatMap(compactableIn),
  );
}

function compactableIn(node: OtdrNode | undefined): readonly MeasuredResult[] {
  const { measuredResults, rawResults } = node?.results?.data?.otdrResults ?? {};
  const compressed = rawResults?.filter((entry) => entry?.traceYValuesdB != null);
  if (!measuredResults || !compressed?.length) return [];
  const wavelengths = measuredResults.map(({ wavelengthNm }) => wavelengthNm);
  /** A second result of one wavelength would read the trace of the first. */
  const findsOwn = ({ wavelengthNm }: MeasuredResult, place: number) =>
    compressed.some((entry) => entry.wavelengthNm === wavelengthNm) && wavelengths.indexOf(wavelengthNm) === place;
  return measuredResults.filter(
    (result, place) => (result[rebuiltTrace] || findsOwn(result, place)) && refrIndexOf(node, result),
  );
}

/** Each working member has a stored one to come from; edited events are kept, since the stored list can't say it all. */
const isRebuilt = (member: string, { events, eventsEdited, lzViewData }: MeasuredResult) =>
  member === 'trace' ||
  (member === 'keyEvents' && Boolean(lzViewData)) ||
  (member === 'eventsDetailed' && Array.isArray(events) && !eventsEdited);

/**
 * For `JSON.stringify`: leaves out what reading rebuilds, where it can. Serves only the very document that it was made
 * for; undefined where nothing is left out, since any filter slows the writing of long traces.
 */
export function makeCompact1_8Replacer(cdm: CDM) {
  const compactable: ReadonlySet<unknown> = compactableResults(cdm);
  if (!compactable.size) return undefined;
  return (_member: string, value: unknown) =>
    compactable.has(value) ? withoutRebuilt(value as MeasuredResult) : value;
}

/** Never reads a rebuilt `trace`, whose points are made when somebody first asks for them. */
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
