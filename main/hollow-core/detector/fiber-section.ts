import type { EventInternal, FiberSection } from './event-internal.ts';
import { hcfMeanLevel, lsaValue, performLSA, setLsaSlopeAndOffset } from './line-fit.ts';
import type { SpliceDetection } from './splice-detection.ts';

/** The slope of a shorter fit is not reliable. */
const MIN_SLOPE_FIT_S = 700e-9;

type Trace = Pick<SpliceDetection, 'dbTrace' | 'deltaT' | 'pulseWidth'>;
const minLongGapS = ({ pulseWidth }: Trace) => Math.max(20e-6, 3 * pulseWidth);
const fitWindowS = ({ pulseWidth }: Trace) => Math.max(10e-6, 2 * pulseWidth);

/** Fits a line to the fibre between each event and the next. A long section gets two lines, one at each end. */
export function createFiberSections(detection: Trace, events: readonly EventInternal[]): void {
  const minLongGap = Math.floor(minLongGapS(detection) / detection.deltaT);
  events.slice(1).forEach((next, index) => {
    const previous = events[index]!;
    const gap = next.startIdx - previous.endIdx;
    const create = gap > minLongGap ? createDualFiberSections : createSingleFiberSection;
    if (gap >= 2) create(detection, previous, next, next.positionS - previous.positionS);
  });
}

/**
 * Fits the fibre between two events again, after the event between them was removed. When there is too little fibre for
 * a fit, they keep the sections that they had.
 */
export function mergeFiberSectionsAfterEventRemoval(
  detection: Trace,
  previous: EventInternal,
  next: EventInternal,
): void {
  const lengthS = next.startS - previous.endS;
  const create = lengthS > minLongGapS(detection) ? createDualFiberSections : createSingleFiberSection;
  create(detection, previous, next, lengthS);
  validateFiberSections(detection, [previous, next]);
}

export function createSingleFiberSection(
  detection: Trace,
  previous: EventInternal,
  next: EventInternal,
  lengthS: number,
): void {
  const section = buildFiberSection(detection, previous.endIdx, next.startIdx, lengthS, previous, next);
  if (!section) return;
  previous.nextFiber = section;
  next.previousFiber = section;
}

export function createDualFiberSections(
  detection: Trace,
  previous: EventInternal,
  next: EventInternal,
  lengthS: number,
): void {
  const from = previous.endIdx;
  const to = next.startIdx;
  const window = Math.floor(fitWindowS(detection) / detection.deltaT);
  const build = (start: number, end: number) => buildFiberSection(detection, start, end, lengthS, previous, next);
  previous.nextFiber = build(from, Math.min(from + window, to)) ?? previous.nextFiber;
  next.previousFiber = build(Math.max(to - window, from), to) ?? next.previousFiber;
}

/** Returns undefined for less than three samples. */
function buildFiberSection(
  { dbTrace, deltaT }: Trace,
  startIndex: number,
  endIndex: number,
  lengthS: number,
  previous: EventInternal,
  next: EventInternal,
): FiberSection | undefined {
  if (endIndex - startIndex < 2) return undefined;
  const lsa = performLSA(dbTrace, startIndex, endIndex, deltaT);
  const reach = endIndex - startIndex; // a line isn't reliable beyond its own length on either side
  return {
    lengthS,
    lsa,
    startCl: lsaValue(lsa, Math.max(previous.positionIdx, Math.floor(startIndex - reach))),
    endCl: lsaValue(lsa, Math.min(next.positionIdx, Math.floor(endIndex + reach))),
  };
}

/** Makes the lines of short sections flat. */
export function validateFiberSections({ dbTrace }: Trace, events: readonly EventInternal[]): void {
  const sections = events.flatMap(({ previousFiber, nextFiber }) => [previousFiber ?? [], nextFiber ?? []].flat());
  for (const section of new Set(sections)) validateSingleFiberSection(section, dbTrace);
}

export function validateSingleFiberSection(section: FiberSection, samples: Float64Array): void {
  const { startIndex, endIndex, dx } = section.lsa;
  if ((endIndex - startIndex) * dx >= MIN_SLOPE_FIT_S) return;
  const mean = hcfMeanLevel(samples, startIndex, endIndex + 1);
  setLsaSlopeAndOffset(section.lsa, 0, mean, samples);
  Object.assign(section, { startCl: mean, endCl: mean });
}
