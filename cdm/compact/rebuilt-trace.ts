import type { MeasuredResult, TraceSample } from '../results/otdr.ts';

/** The samples of a trace as two columns of the same length: a tenth of the memory and time of a list of points. */
export interface TraceColumns {
  readonly x: Float64Array;
  readonly y: Float64Array;
}

/** The samples of traces whose points nobody has asked for yet. A copy of a result gets points. */
const columnsOf = new WeakMap<MeasuredResult, TraceColumns>();

export function pointsOf({ x, y }: TraceColumns): TraceSample[] {
  const points = new Array<TraceSample>(x.length);
  for (let i = 0; i < points.length; i++) points[i] = { x: x[i]!, y: y[i]! };
  return points;
}

/** Gives a result its trace; the list of points is made when somebody first asks for it. */
export function setRebuiltTrace(result: MeasuredResult, columns: TraceColumns): void {
  const seen = { enumerable: true, configurable: true };
  const set = (trace: TraceSample[] | undefined) => {
    columnsOf.delete(result);
    Object.defineProperty(result, 'trace', { ...seen, writable: true, value: trace });
  };
  const get = () => {
    const points = pointsOf(columns);
    set(points);
    return points;
  };
  columnsOf.set(result, columns);
  result.traceFromInstrument = true;
  Object.defineProperty(result, 'trace', { ...seen, get, set });
}

/** Without making its points. */
export const hasTrace = (result: MeasuredResult): boolean => columnsOf.has(result) || Boolean(result.trace);

/** The quick way to read a whole trace, in the unit of its points. Don't change the columns. */
export function traceColumns(result: MeasuredResult | undefined): TraceColumns {
  const known = result && columnsOf.get(result);
  if (known) return known;
  const points = result?.trace ?? [];
  const columns = { x: new Float64Array(points.length), y: new Float64Array(points.length) };
  for (let i = 0; i < points.length; i++) {
    columns.x[i] = Number(points[i]!.x); // some documents hold texts
    columns.y[i] = Number(points[i]!.y);
  }
  return columns;
}
