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

/** Returns the window that shows all samples except the deepest noise, with a small margin above and below. */
export function wholeWindow(traces: readonly Trace[]): Window {
  let left = Infinity;
  let right = -Infinity;
  let bottom = Infinity;
  let top = -Infinity;
  for (const { km, db, noiseFloorDb } of traces) {
    const [lowest, highest] = extent(db);
    if (lowest === undefined) continue;
    const deepestDb = noiseDb(db, noiseFloorDb) - 6; // deeper noise would leave little height for the fibre
    left = Math.min(left, km[0]!, 0); // an event at the start may lie slightly before the first sample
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
