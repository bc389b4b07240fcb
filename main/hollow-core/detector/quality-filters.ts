/*
 * Decides which events stay, by two separate criteria. The low-loss filter changes the list it is
 * given and joins the fibre on both sides of a removed event, while the section filter returns a
 * new list and leaves its input alone.
 */
import type { EventInternal, FiberSection } from './event-internal.ts';
import { mergeFiberSectionsAfterEventRemoval } from './fiber-section.ts';
import type { SpliceDetection } from './splice-detection.ts';

const MAX_ROUNDS = 10;

/** Removes events from the list when they don't reflect and lose too little to be reported. */
export const applyQualityFilters = (detection: SpliceDetection, events: EventInternal[]): EventInternal[] =>
  filterLowLossEvents(detection, events, detection.spliceThDb);

export function filterLowLossEvents(
  detection: SpliceDetection,
  events: EventInternal[],
  thresholdDb = 0.04,
): EventInternal[] {
  // A NaN peak means no reflection. An event whose loss is NaN stays, since the comparison is
  // false, and so does one without fibre on both sides.
  const isNegligible = ({ attributes, rlPeak, loss, previousFiber, nextFiber }: EventInternal) =>
    !attributes && Number.isNaN(rlPeak) && Math.abs(loss) < thresholdDb && previousFiber && nextFiber;
  let countBefore = Infinity;
  for (let round = 0; round < MAX_ROUNDS && events.length < countBefore; round++) {
    countBefore = events.length;
    // Going backwards, a removal shifts only events that were already checked.
    for (let index = events.length - 1; index >= 0; index--) {
      if (!isNegligible(events[index]!)) continue;
      const previous = events[index - 1];
      const next = events[index + 1];
      if (previous && next) mergeFiberSectionsAfterEventRemoval(detection, previous, next);
      events.splice(index, 1);
    }
  }
  return events;
}

/** Returns the events between two sections whose fits can be trusted. */
export function filterPoorQualityFiberSections(events: readonly EventInternal[]): EventInternal[] {
  const isGood = (section: FiberSection | undefined) => {
    if (!section) return false;
    const { startIndex, endIndex, rSquared, rmsNoise } = section.lsa;
    // Both ends belong to the range, so samples 100 to 109 are just enough.
    return endIndex - startIndex + 1 >= 10 && rSquared >= 0.5 && rmsNoise <= 5;
  };
  return events.filter(({ previousFiber, nextFiber }) => isGood(previousFiber) && isGood(nextFiber));
}
