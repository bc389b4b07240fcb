import type { HcfBoundaryIndices } from './detector/splice-detection.ts';
import type { Adapters, Span } from './find-adapters.ts';
import { type OneWayTrace, pulseSamples } from './one-way-trace.ts';

/**
 * How long a step lasts on a trace: a pulse, drawn out by the receiver. On the reversed trace from B, a step ends this
 * much behind the sample at which it begins on the trace from A.
 */
export const MIRRORED_STEP_PULSES = 4 / 3;

/**
 * Returns both adapters in samples of the trace from A. Each lies where this trace first leaves the fibre, and covers
 * all samples that either trace needs to recover. When the first adapter is clearly further on according to the trace
 * from B, there is a connector just before it, and the position from B is right.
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

/** Returns the span from the beginning of the first of two spans to the end of the last one. */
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
