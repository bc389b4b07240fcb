import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult } from '../results/otdr.ts';
import { judgeEvent, verdictForTable } from './event-verdict.ts';
import { storedEvent } from './stored-event.ts';
import { getDistanceUnitsForResult, resolveTraceIsKm } from './trace-units.ts';

/**
 * Makes the stored event list anew from the working table and judges every event. Call it after each change of
 * `eventsDetailed`: it also marks the result as edited, so that the changed table itself is stored.
 */
export function syncEventsFromEventsDetailed(result: MeasuredResult, cdm?: CDM): void {
  const table = result.eventsDetailed ?? [];
  const thresholds = anyTestsOf(cdm)[0]?.configuration?.otdrSettings?.alarmThresholds;
  const toMetres = resolveTraceIsKm(getDistanceUnitsForResult(cdm, result), result.trace) ? 1000 : 1;
  const [first, second] = result.trace ?? [];
  const resolutionM = first && second && Math.abs(second.x - first.x) * toMetres;

  result.events = table.map((event, place) => {
    const stored = storedEvent(event, table[place - 1], { place, toMetres, resolutionM });
    return { ...stored, ...judgeEvent(event, stored, thresholds, result.wavelengthNm) };
  });
  result.numberOfEvents = result.events.length;
  result.eventsEdited = true;
  if (thresholds) result.events.forEach((stored, place) => Object.assign(table[place]!, verdictForTable(stored)));
}
