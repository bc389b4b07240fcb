import type { MeasuredResult, TraceSample } from '../results/otdr.ts';

/** The samples of a trace as two columns of the same length: a tenth of the memory and time of a list of points. */
export interface TraceColumns {
  readonly x: Float64Array;
  readonly y: Float64Array;
}

/**
 * Marks a measured result whose trace was rebuilt from compressed samples, which begin at the instrument and not at the
 * fibre. A symbol survives `{ ...result }` and never reaches JSON.
 */
export const rebuiltTrace = Symbol('rebuiltTrace');

export function pointsOf({ x, y }: TraceColumns): TraceSample[] {
  const points = new Array<TraceSample>(x.length);
  for (let i = 0; i < points.length; i++) points[i] = { x: x[i]!, y: y[i]! };
  return points;
}

/** Gives a result its trace; the list of points is made when somebody first asks for it. */
export function setRebuiltTrace(result: MeasuredResult, columns: TraceColumns): void {
  const seen = { enumerable: true, configurable: true };
  const set = (trace: TraceSample[] | undefined) =>
    Object.defineProperty(result, 'trace', { ...seen, writable: true, value: trace });
  const get = () => {
    const points = pointsOf(columns);
    set(points);
    return points;
  };
  result[rebuiltTrace] = columns;
  Object.defineProperty(result, 'trace', { ...seen, get, set });
}

/** The quick way to read a whole trace, in the unit of its points. Don't change the columns. */
export function traceColumns(result: MeasuredResult | undefined): TraceColumns {
  const isUntouched = result && Object.getOwnPropertyDescriptor(result, 'trace')?.get;
  if (isUntouched && result[rebuiltTrace]) return result[rebuiltTrace];
  const points = result?.trace ?? [];
  const columns = { x: new Float64Array(points.length), y: new Float64Array(points.length) };
  for (let i = 0; i < points.length; i++) {
    columns.x[i] = Number(points[i]!.x); // some documents hold texts
    columns.y[i] = Number(points[i]!.y);
  }
  return columns;
}
