import type { HcfBoundaryIndices } from './detector/splice-detection.ts';
import type { Adapters, Span } from './find-adapters.ts';
import { type OneWayTrace, pulseSamples } from './one-way-trace.ts';

/**
 * The level takes this many pulse lengths to change at an adapter, since the receiver is slow. On the reversed trace
 * from B, the change therefore ends this much behind the sample at which it begins on the trace from A.
 */
export const MIRRORED_STEP_PULSES = 4 / 3;

/**
 * Returns both adapters in samples of the trace from A. Their positions are where this trace leaves the fibre, and
 * their ranges cover what either trace shows. When the trace from B shows the first adapter clearly further on, the
 * trace from A has left the fibre at a connector just before it, so the position from B is used.
 */
export function placeAdapters(
  a: OneWayTrace,
  adaptersInA: Adapters | undefined,
  adaptersInB: Adapters | undefined,
): Required<HcfBoundaryIndices> | undefined {
  const found = adaptersInA ?? adaptersInB;
  if (!found) return undefined;
  const pulse = pulseSamples(a);
  const seenFromB = ({ end }: Span) => Math.round(end - MIRRORED_STEP_PULSES * pulse);
  const startA = adaptersInA?.first.start;
  const startB = adaptersInB && seenFromB(adaptersInB.first);
  const isConnectorBefore = startA !== undefined && startB !== undefined && startB > startA + pulse / 2;
  const start = isConnectorBefore ? startB : (startA ?? startB);
  const first = covering(found.first, adaptersInB?.first);
  const last = covering(found.last, adaptersInB?.last);
  return {
    startIdx: first.start,
    startPosIdx: start ?? first.start,
    startEndIdx: first.end,
    endIdx: last.start,
    endPosIdx: adaptersInA ? adaptersInA.last.start : seenFromB(found.last),
    endEndIdx: last.end,
  };
}

/** Returns the smallest span that covers both. */
const covering = (one: Span, other = one): Span => ({
  start: Math.min(one.start, other.start),
  end: Math.max(one.end, other.end),
});

/** Converts the adapters to samples of the part of the trace that begins at `first`. */
export function adaptersFrom(first: number, adapters: Required<HcfBoundaryIndices>): Required<HcfBoundaryIndices> {
  const from = (index: number) => Math.max(0, index - first);
  return {
    startIdx: from(adapters.startIdx),
    startPosIdx: from(adapters.startPosIdx),
    startEndIdx: from(adapters.startEndIdx),
    endIdx: from(adapters.endIdx),
    endPosIdx: from(adapters.endPosIdx),
    endEndIdx: from(adapters.endEndIdx),
  };
}
