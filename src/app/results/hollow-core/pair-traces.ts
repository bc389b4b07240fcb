import { normalizeDir, type ResultsGridRow } from '#cdm';
import type { HollowCoreReading } from '#bridge/db';
import { buildWeightMap, similarity, tokenize, type TokenWeights } from './name-similarity.ts';

/** The properties by which results are compared. Unknown ones are empty texts. */
export interface HcfMergeFileEntry {
  readonly rowId: string;
  readonly filename: string;
  readonly weights: TokenWeights;
  readonly wavelength: string;
  readonly pulse: string;
  readonly resolution: string;
  readonly direction: string;
}

/** Two results that seem to be the two directions of one link, or a result without a partner. */
export interface HcfMergeMatch {
  /** The id of one of the results, which can be that of `fileA` or `fileB`. */
  readonly id: string;
  /** The trace from A to B, when the directions are known. */
  readonly fileA: HcfMergeFileEntry;
  readonly fileB?: HcfMergeFileEntry;
  /** In percent. */
  readonly score?: number;
}

/** Lengths of hollow cores in metres, by the id of the result. Results without a hollow core have 0 or less. */
export type HcfLengths = ReadonlyMap<string, number>;

/** Two lengths add nothing to the score when they differ by this fraction of their mean, or by more. */
const HCF_DELTA_CAP = 0.2;

const textOf = (value: unknown) => (value === undefined || value === null ? '' : String(value));

export function toEntry(row: ResultsGridRow): HcfMergeFileEntry {
  const filename = textOf(row.filename) || row.id;
  return {
    rowId: row.id,
    filename,
    weights: buildWeightMap(tokenize(filename)),
    resolution: '',
    wavelength: textOf(row['wavelength']),
    pulse: textOf(row['pulse']),
    direction: textOf(row['direction']),
  };
}

/** Fills in the properties that the row in the grid doesn't have, from the stored result. */
export const completeEntry = (entry: HcfMergeFileEntry, reading: HollowCoreReading): HcfMergeFileEntry => ({
  ...entry,
  wavelength: entry.wavelength || textOf(reading.wavelengthNm),
  pulse: entry.pulse || textOf(reading.pulseNs),
  direction: entry.direction || textOf(reading.direction),
  resolution: reading.resolutionM?.toFixed(6) ?? '',
});

/**
 * Pairs the results, beginning with the two that fit best. Each result is in one pair at most. When `lengths` is given,
 * only results with a hollow core are paired.
 */
export function runMatch(entries: readonly HcfMergeFileEntry[], lengths?: HcfLengths): HcfMergeMatch[] {
  const candidates = entries.flatMap((first, index) =>
    entries
      .slice(index + 1)
      .filter((second) => canPair(first, second, lengths))
      .map((second) => ({ first, second, score: computePairScore(first, second, lengths) })),
  );
  candidates.sort((one, other) => other.score - one.score);

  const pairByEntry = new Map<HcfMergeFileEntry, (typeof candidates)[number]>();
  for (const candidate of candidates) {
    const { first, second } = candidate;
    if (!pairByEntry.has(first) && !pairByEntry.has(second)) pairByEntry.set(first, candidate).set(second, candidate);
  }
  return entries.flatMap((entry): HcfMergeMatch | [] => {
    const pair = pairByEntry.get(entry);
    if (!pair) return { id: entry.rowId, fileA: entry };
    const { first, second, score } = pair;
    if (entry === second) return []; // `first` already returns this pair
    const isReversed = normalizeDir(second.direction) === 'A->B' && normalizeDir(first.direction) !== 'A->B';
    const [fileA, fileB] = isReversed ? [second, first] : [first, second];
    return { id: first.rowId, fileA, fileB, score: Math.round(score * 100) };
  });
}

function canPair(a: HcfMergeFileEntry, b: HcfMergeFileEntry, lengths: HcfLengths | undefined): boolean {
  const hasHollowCore = ({ rowId }: HcfMergeFileEntry) => !lengths || (lengths.get(rowId) ?? 0) > 0;
  return (
    [a.wavelength, a.pulse].every(Boolean) &&
    a.wavelength === b.wavelength &&
    a.pulse === b.pulse &&
    (!a.resolution || !b.resolution || a.resolution === b.resolution) &&
    !isSameDirection(a, b) &&
    hasHollowCore(a) &&
    hasHollowCore(b)
  );
}

const directions = (...entries: HcfMergeFileEntry[]) =>
  entries
    .map(({ direction }) => normalizeDir(direction))
    .filter((direction) => direction === 'A->B' || direction === 'B->A');

export const isSameDirection = (a: HcfMergeFileEntry, b: HcfMergeFileEntry): boolean => {
  const [one, other] = directions(a, b);
  return other !== undefined && one === other;
};
export const isOppositeDirection = (a: HcfMergeFileEntry, b: HcfMergeFileEntry): boolean =>
  directions(a, b).length === 2 && !isSameDirection(a, b);

/** Returns a score from 0 to 1. The lengths count most, when both are known. */
export function computePairScore(a: HcfMergeFileEntry, b: HcfMergeFileEntry, lengths?: HcfLengths): number {
  const name = similarity(a.weights, b.weights);
  const direction = isOppositeDirection(a, b) ? 1 : 0;
  const lengthA = lengths?.get(a.rowId) ?? 0;
  const lengthB = lengths?.get(b.rowId) ?? 0;
  if (!(lengthA > 0 && lengthB > 0)) return 0.75 * name + 0.25 * direction;
  const difference = Math.abs(lengthA - lengthB) / ((lengthA + lengthB) / 2);
  return 0.6 * Math.max(0, 1 - difference / HCF_DELTA_CAP) + 0.3 * name + 0.1 * direction;
}

/** Returns the pairs to select: all with a score above 0, or those of them that the user had selected before. */
export function chosenPairs(matches: readonly HcfMergeMatch[], before?: ReadonlySet<string>): string[] {
  const ids = matches.filter(({ score }) => score).map(({ id }) => id);
  return before?.size ? ids.filter((id) => before.has(id)) : ids;
}
