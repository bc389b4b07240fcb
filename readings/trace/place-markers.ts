import type { EventReading } from '../events/read-events.ts';
import { edgeOfFiber, nearestSample } from './levels.ts';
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
  const first = km[0]!;
  const last = km[km.length - 1]!;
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

/** The place next to an event where the trace has the level of the fibre: before it, and behind what starts the trace. */
function onFiber(trace: Trace, at: number, places: readonly number[]): number {
  const { km } = trace;
  const before = Math.max(...places.filter((place) => place < at));
  const isStart = before === -Infinity;
  const other = isStart ? Math.min(...places.filter((place) => place > at)) : before;
  const edge = nearestSample(km, at);
  const far = nearestSample(km, other);
  const sample = isStart ? edgeOfFiber(trace, edge, far, 'start') : edgeOfFiber(trace, far, edge);
  return sample === edge ? at : km[sample]!;
}
