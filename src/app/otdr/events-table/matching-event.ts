import type { MeasuredEvent } from './measured-event.ts';

const TOLERANCE_KM = 5;

/** The nearest event of the same type: wavelengths and directions place one event differently. */
export function matchingEvent(
  events: readonly MeasuredEvent[],
  { type, km = 0 }: Pick<MeasuredEvent, 'type' | 'km'>,
): MeasuredEvent | undefined {
  let nearest: MeasuredEvent | undefined;
  let nearestKm = Infinity;
  for (const event of events) {
    const apartKm = Math.abs((event.km ?? 0) - km);
    if (event.type !== type || apartKm > TOLERANCE_KM || apartKm >= nearestKm) continue;
    [nearest, nearestKm] = [event, apartKm];
  }
  return nearest;
}
