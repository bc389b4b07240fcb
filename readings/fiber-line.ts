import { cdmFor, RvlnCdm, type CDM } from '#cdm';
import { measurementsOf } from './measurements.ts';

/** Returns both ends, direction and length of a result's fibre. For a combined result, the loss test comes first. */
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

/** Combined results always name the ends of their fibre in the order from A to B. */
function arrowOf(direction: string, isCombined: boolean): string {
  if (direction === 'BiDi') return '↔';
  return isCombined || /A-?>B/.test(direction) ? '→' : '←';
}
