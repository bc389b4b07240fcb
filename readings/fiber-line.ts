import { OtdrCdm, type CDM } from '#cdm';
import { traceDirection } from './trace/trace-label.ts';

/** The fibre of a result in one line, as its first measurement tells it. */
export function fiberLine(document: CDM) {
  const [first] = new OtdrCdm(document).measurements();
  const direction = first ? traceDirection(first) : '';
  const end = (location: string | undefined) =>
    [location || '--', first?.cableId || '--', first?.fiberNumber ?? '--'].join(' | ');
  return {
    endA: end(first?.locationA),
    endB: end(first?.locationB),
    direction,
    arrow: direction === 'BiDi' ? '↔' : /A-?>B/.test(direction) ? '→' : '←',
    lengthKm: first ? (first.fiberLengthKm ?? 0) : undefined,
  };
}
