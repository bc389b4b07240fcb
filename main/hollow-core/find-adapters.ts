import { detectEvents } from './detector/detect-events.ts';
import { DetectionProfile } from './detector/profiles.ts';
import { MAX_RISE_DB, type LevelStep, MIN_SCF_TO_HCF_TRANSITION, stepOf } from './level-steps.ts';
import type { OneWayTrace } from './one-way-trace.ts';

/** The samples that an event covers: from where the trace leaves the fibre before it to where it is back on fibre. */
export interface Span {
  readonly start: number;
  readonly end: number;
}
/** Where light enters the hollow core and where it leaves it for good. */
export interface Adapters {
  readonly first: Span;
  readonly last: Span;
}

/**
 * Finds the hollow core: it lies between the first fall and the last rise of the level. Rises and falls between these
 * belong to solid jumpers. Returns undefined when the trace shows no hollow core.
 */
export function findAdapters(trace: OneWayTrace): Adapters | undefined {
  const events = redetectEventsForBoundaries(trace);
  const steps: LevelStep[] = events.map((event, index) => stepOf(trace, event, index, events.length));
  const first = steps.find(({ riseDb }) => riseDb < -MIN_SCF_TO_HCF_TRANSITION);
  const last = steps.findLast(({ riseDb }) => riseDb > MIN_SCF_TO_HCF_TRANSITION && riseDb < MAX_RISE_DB);
  return first && last && last.start > first.start ? { first, last } : undefined;
}

export const redetectEventsForBoundaries = ({ db, pulseNs, deltaT, indexOfRefraction, noiseFloorDb }: OneWayTrace) =>
  detectEvents(
    {
      trace: { x: db, y: db },
      pulseWidth: pulseNs,
      timeSpacingUnit: deltaT,
      indexOfRefraction,
      noiseFloor98Db: noiseFloorDb,
      traceDbOffset: db[0] ?? 0,
    },
    {},
    DetectionProfile.HCF_UNIDIR,
  );
