import { extent, median } from 'd3-array';

/** One event of a trace, in kilometres from the start of the fibre. */
export interface TraceEvent {
  /** `eventId` of the document, by which edits find the event. */
  readonly id?: number;
  /** What stands above the plot. */
  readonly number: string;
  readonly km: number;
  /** Type as the document names it. */
  readonly type: string;
  /** What the event is: the stem of its icon. */
  readonly icon: string;
  readonly cable?: 'launch' | 'receive';
  readonly endsFiber: boolean;
  readonly lossDb?: number;
  readonly lossFailed: boolean;
  readonly reflectanceDb?: number;
  readonly reflectanceFailed: boolean;
  readonly manual: boolean;
  readonly taggedFalse: boolean;
  /** `EventNature`, upper-cased. */
  readonly nature: string;
}

/** One measured result, known by its place among all of the document. */
export interface Trace {
  readonly label: string;
  readonly wavelengthNm?: number;
  readonly lossProfile: boolean;
  /** Distances from the start of the fibre, ascending. */
  readonly km: Float64Array;
  readonly db: Float64Array;
  /** Start of the fibre on the document's own distances. */
  readonly startKm: number;
  readonly noiseFloorDb?: number;
  readonly events: readonly TraceEvent[];
}

/** The part of the traces that a chart shows. */
export interface Window {
  readonly left: number; // km
  readonly right: number;
  readonly bottom: number; // dB
  readonly top: number;
}

export interface Plot extends Window {
  readonly width: number; // px
  readonly height: number;
}

/** From left to right: a–A is the fibre before an event, c the event, B–b the fibre behind it. */
export const markerKeys = ['a', 'A', 'c', 'B', 'b'] as const;
export type MarkerKey = (typeof markerKeys)[number];
export type Markers = Readonly<Record<MarkerKey, number>>; // km

/** The level around which the noise lies: the stored one, else what the end of the trace shows. */
export const noiseDb = (db: Float64Array, noiseFloorDb?: number): number =>
  noiseFloorDb ?? median(db.subarray(-Math.ceil(db.length / 20))) ?? -Infinity;

/** The window that holds all samples but the deepest noise, with a little air above and below. */
export function wholeWindow(traces: readonly Trace[]): Window {
  let [left, right, bottom, top] = [Infinity, -Infinity, Infinity, -Infinity];
  for (const { km, db, noiseFloorDb } of traces) {
    const [lowest, highest] = extent(db);
    if (lowest === undefined) continue;
    const deepest = noiseDb(db, noiseFloorDb) - 6; // noise falls far below its floor, which would squeeze the fibre
    left = Math.min(left, km[0]!, 0); // events at the start of the fibre may stand a hair before its first sample
    right = Math.max(right, km[km.length - 1]!);
    bottom = Math.min(bottom, deepest < highest ? Math.max(lowest, deepest) : lowest);
    top = Math.max(top, highest);
  }
  if (bottom > top) return { left: 0, right: 1, bottom: 0, top: 1 }; // no samples
  if (left === right) [left, right] = [left - 0.5, right + 0.5];
  const air = (top - bottom) * 0.03 || 0.5;
  return { left, right, bottom: bottom - air, top: top + air };
}
