import type { MeasuredResult, TraceSample } from '../results/otdr.ts';

/** The samples of a trace in two columns, which take a tenth of the memory and time of a list of points. */
export interface TraceColumns {
  readonly x: Float64Array;
  readonly y: Float64Array;
}

/** A trace as instruments record it: one level for each step of the distance. */
export interface RecordedTrace {
  readonly start: number;
  readonly step: number;
  readonly y: Float64Array;
}

/** The traces whose points have not been built yet. Copying a result builds them. */
const recorded = new WeakMap<MeasuredResult, RecordedTrace>();

export function pointsOf({ start, step, y }: RecordedTrace): TraceSample[] {
  const points = new Array<TraceSample>(y.length);
  for (let i = 0; i < points.length; i++) points[i] = { x: start + i * step, y: y[i]! };
  return points;
}

/** Sets the trace of a result. The list of points is built when `trace` is first read. */
export function setRebuiltTrace(result: MeasuredResult, trace: RecordedTrace): void {
  const attributes = { enumerable: true, configurable: true };
  const set = (value: TraceSample[] | undefined) => {
    recorded.delete(result);
    Object.defineProperty(result, 'trace', { ...attributes, writable: true, value });
  };
  const get = () => {
    const points = pointsOf(trace);
    set(points);
    return points;
  };
  recorded.set(result, trace);
  result.traceFromInstrument = true;
  Object.defineProperty(result, 'trace', { ...attributes, get, set });
}

/** Returns whether a result has a trace, without building its points. */
export const hasTrace = (result: MeasuredResult): boolean => recorded.has(result) || Boolean(result.trace);

/**
 * Reads a whole trace quickly, without building its points. Distances are multiplied by `perUnit` and then count from
 * `origin`. Don't change the levels: the trace itself may share them.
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
    columns.x[i] = Number(points[i]!.x) * perUnit - origin; // some documents have texts instead of numbers
    columns.y[i] = Number(points[i]!.y);
  }
  return columns;
}
