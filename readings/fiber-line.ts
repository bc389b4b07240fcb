import { cdmFor, RvlnCdm, type CDM } from '#cdm';
import { measurementsOf } from './measurements.ts';

/**
 * Returns both ends, direction and length of a result's fibre. A combined result also has a loss test, whose values are
 * used where there are any.
 */
export function fiberLine(document: CDM) {
  const [first] = measurementsOf(document);
  const view = cdmFor(document);
  const combined = view instanceof RvlnCdm ? view : undefined;
  const { locationA, locationB, cableId, fiberNumber } = first?.source ?? {};
  const direction = first?.direction ?? '';
  const endText = (location: string | undefined) =>
    [location, combined?.ilOrlCableId ?? cableId, ...(combined ? [] : [fiberNumber])]
      .map((value) => (value === undefined || value === '' ? '--' : value))
      .join(' | ');
  const lengthM = combined?.ilOrlFiberLengthM || first?.source.fiberLengthM; // a loss test has 0 when it has no length
  return {
    endA: endText(combined?.ilOrlLocationA ?? locationA),
    endB: endText(combined?.ilOrlLocationB ?? locationB),
    direction,
    arrow: arrowOf(direction, Boolean(combined)),
    lengthKm: lengthM === undefined ? undefined : lengthM / 1000,
  };
}

/** Returns an arrow between the names of the ends. Combined results always name end A first, so theirs points right. */
function arrowOf(direction: string, isCombined: boolean): string {
  if (direction === 'BiDi') return '↔';
  return isCombined || /A-?>B/.test(direction) ? '→' : '←';
}
