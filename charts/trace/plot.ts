import { extent } from 'd3-array';
import { noiseDb, type Trace } from '#readings/trace/trace';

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

export const xOf = ({ left, right, width }: Plot, km: number) => ((km - left) / (right - left)) * width;
export const yOf = ({ bottom, top, height }: Plot, db: number) => ((top - db) / (top - bottom)) * height;

/** The window that holds all samples but the deepest noise, with a little air above and below. */
export function wholeWindow(traces: readonly Trace[]): Window {
  let left = Infinity;
  let right = -Infinity;
  let bottom = Infinity;
  let top = -Infinity;
  for (const { km, db, noiseFloorDb } of traces) {
    const [lowest, highest] = extent(db);
    if (lowest === undefined) continue;
    const deepestDb = noiseDb(db, noiseFloorDb) - 6; // noise falls far below its floor, which would squeeze the fibre
    left = Math.min(left, km[0]!, 0); // events at the start of the fibre may stand a hair before its first sample
    right = Math.max(right, km[km.length - 1]!);
    bottom = Math.min(bottom, deepestDb < highest ? Math.max(lowest, deepestDb) : lowest);
    top = Math.max(top, highest);
  }
  if (bottom > top) return { left: 0, right: 1, bottom: 0, top: 1 }; // no samples
  if (left === right) {
    left -= 0.5;
    right += 0.5;
  }
  const marginDb = (top - bottom) * 0.03 || 0.5;
  return { left, right, bottom: bottom - marginDb, top: top + marginDb };
}
