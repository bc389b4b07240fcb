import type { MeasuredResult, TraceSample } from '../results/otdr.ts';

/** The samples of a trace as two columns of the same length: a tenth of the memory and time of a list of points. */
export interface TraceColumns {
  readonly x: Float64Array;
  readonly y: Float64Array;
}

/** A trace as instruments record it: a level at each step of the distance. */
export interface RecordedTrace {
  readonly start: number;
  readonly step: number;
  readonly y: Float64Array;
}

/** Traces whose points have not been made yet. A copy of a result gets points. */
const recorded = new WeakMap<MeasuredResult, RecordedTrace>();

export function pointsOf({ start, step, y }: RecordedTrace): TraceSample[] {
  const points = new Array<TraceSample>(y.length);
  for (let i = 0; i < points.length; i++) points[i] = { x: start + i * step, y: y[i]! };
  return points;
}

/** Gives a result its trace; the list of points is made when `trace` is first read. */
export function setRebuiltTrace(result: MeasuredResult, trace: RecordedTrace): void {
  const likeOthers = { enumerable: true, configurable: true };
  const set = (value: TraceSample[] | undefined) => {
    recorded.delete(result);
    Object.defineProperty(result, 'trace', { ...likeOthers, writable: true, value });
  };
  const get = () => {
    const points = pointsOf(trace);
    set(points);
    return points;
  };
  recorded.set(result, trace);
  result.traceFromInstrument = true;
  Object.defineProperty(result, 'trace', { ...likeOthers, get, set });
}

/** Without making its points. */
export const hasTrace = (result: MeasuredResult): boolean => recorded.has(result) || Boolean(result.trace);

/**
 * The quick way to read a whole trace. Distances are in the unit of its points and count from their start, unless told
 * otherwise. Don't change the levels.
 */
export function traceColumns(result: MeasuredResult | undefined, perUnit = 1, origin = 0): TraceColumns {
  const recordedTrace = result && recorded.get(result);
  if (recordedTrace) {
    const { start, step, y } = recordedTrace;
    const x = new Float64Array(y.length);
    for (let i = 0; i < x.length; i++) x[i] = (start + i * step) * perUnit - origin;
    return { x, y };
  }
  const points = result?.trace ?? [];
  const columns = { x: new Float64Array(points.length), y: new Float64Array(points.length) };
  for (let i = 0; i < points.length; i++) {
    columns.x[i] = Number(points[i]!.x) * perUnit - origin; // some documents hold texts
    columns.y[i] = Number(points[i]!.y);
  }
  return columns;
}
