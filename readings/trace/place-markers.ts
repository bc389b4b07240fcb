import type { EventReading } from '../events/read-events.ts';
import type { Markers, Trace } from './trace.ts';

/** The smallest step that keeps a marker off the end of a trace. */
const nudge = (km: number) => (Math.abs(km) || 1) * Number.EPSILON * 1000;

/**
 * Where markers start: a and b at the ends of the trace, A and B around the fibre without its
 * launch and receive cables, c between them.
 */
export function placeMarkers({ km }: Trace, events: readonly EventReading[]): Markers {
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
  if (A === first) A += nudge(first);
  if (B === last) B -= nudge(last);
  return { a: first, A, c: (A + B) / 2, B, b: last };
}
