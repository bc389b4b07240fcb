import type { EventReading } from '../events/read-events.ts';
import { fitLine, nearestSample } from './levels.ts';
import type { Markers, Trace } from './trace.ts';

/** The smallest step that keeps a marker off the end of a trace. */
const nudge = (km: number) => (Math.abs(km) || 1) * Number.EPSILON * 1000;

/**
 * Where markers start: a and b at the ends of the trace, A and B around the fibre without its
 * launch and receive cables, c between them.
 */
export function placeMarkers(trace: Trace, events: readonly EventReading[]): Markers {
  const { km } = trace;
  if (!km.length) return { a: 0, A: 0.25, c: 0.5, B: 0.75, b: 1 };
  const [first, last] = [km[0]!, km[km.length - 1]!];
  const typed = events.map(({ km, type, endsFiber }) => ({
    km,
    type: endsFiber ? 'fiberend' : type.toLowerCase().replaceAll('_', ''),
  }));
  const find = (type: RegExp) => typed.find((event) => type.test(event.type));

  const launch = find(/^hcfadaptors2h$/) ?? find(/launch ?cable/);
  let A = launch?.km ?? NaN;
  if (!Number.isFinite(A)) {
    const startsAtZero = typed.some(
      (event) => /cable|end ?of ?fiber|fiberend/.test(event.type) && Math.abs(event.km) <= 0.001,
    );
    A = startsAtZero ? 0 : first;
  }
  const end = find(/^hcfadaptorh2s$/) ?? find(/receive ?cable|end ?of ?fiber|endcable|fiberend/);
  let B = end?.km ?? NaN;
  if (!(B > A) && !(launch && end && B < A)) B = last; // the only end may lie at the start
  if (A > B) [A, B] = [B, A];

  const places = [first, ...events.map((event) => event.km).filter((km) => km > first && km < last), last];
  const a = onFiber(trace, first, places);
  A = Math.max(onFiber(trace, A, places), a + nudge(a));
  B = B === last ? last - nudge(last) : onFiber(trace, B, places);
  return { a, A, c: (A + B) / 2, B, b: last };
}

const CLOSE_DB = 0.1;

/**
 * The place next to an event where the trace has the level of the fibre: the samples at the event itself may show its
 * reflection already. It lies before the event, and behind what starts the trace.
 */
function onFiber(trace: Trace, km: number, places: readonly number[]): number {
  const before = Math.max(...places.filter((place) => place < km));
  const isStart = before === -Infinity;
  const [from, to] = isStart ? [km, Math.min(...places.filter((place) => place > km))] : [before, km];
  // The first half may still recover from a reflection.
  const line = fitLine(trace, (from + to) / 2, to - 0.05 * (to - from));
  if (!line) return km;
  const isOn = (sample: number) =>
    Math.abs(trace.db[sample]! - line.intercept - line.slope * trace.km[sample]!) <= CLOSE_DB;
  let sample = nearestSample(trace.km, km);
  if (isOn(sample)) return km;
  const last = nearestSample(trace.km, (from + to) / 2);
  while (sample !== last && !isOn(sample)) sample += isStart ? 1 : -1;
  return isOn(sample) ? trace.km[sample]! : km;
}
