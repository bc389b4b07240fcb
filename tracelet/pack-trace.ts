import type { RawResult, TraceSample } from '#cdm';
import { packSampleCodes } from './sample-codes.ts';

const LIGHT_KM_PER_SECOND = 299792.458;
const MIN_LEVEL_STEP_DB = 0.001;

/**
 * Returns a trace as documents store it, or undefined when its samples aren't evenly spaced. Distances in a packed
 * trace count from the instrument, those in `trace` from a point `launchKm` behind it.
 */
export function packTrace(
  trace: readonly TraceSample[],
  wavelengthNm: number | undefined,
  refrIndex: number,
  launchKm: number,
): RawResult | undefined {
  const first = trace[0];
  const stepKm = first ? (trace.at(-1)!.x - first.x) / (trace.length - 1) : 0;
  if (!first || !(stepKm > 0)) return undefined;

  let low = Infinity;
  let high = -Infinity;
  for (let i = 0; i < trace.length; i++) {
    const { x, y } = trace[i]!;
    if (!(Math.abs(x - first.x - i * stepKm) < stepKm / 2) || !Number.isFinite(y)) return undefined;
    if (y < low) low = y;
    if (y > high) high = y;
  }
  const traceScaledB = Math.max((high - low) / 65535, MIN_LEVEL_STEP_DB);
  const codes = Int16Array.from(trace, ({ y }) => Math.round((y - low) / traceScaledB) - 32768);
  const twoWaySeconds = (km: number) => (2 * km * refrIndex) / LIGHT_KM_PER_SECOND;
  return {
    wavelengthNm,
    traceYValuesdB: packSampleCodes(codes),
    traceScaledB,
    traceOffsetdB: low + 32768 * traceScaledB,
    timeSpacingUnitS: twoWaySeconds(stepKm),
    timeSpacingOffsetS: twoWaySeconds(first.x + launchKm),
  };
}
