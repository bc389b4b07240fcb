import { gunzipSync, unzlibSync } from 'fflate';
import type { RawResult, TraceSample } from '../results/otdr.ts';

const SPEED_OF_LIGHT = 299792458; // m/s, in vacuum

function inflate(bytes: Uint8Array): Uint8Array {
  try {
    return unzlibSync(bytes);
  } catch {
    return gunzipSync(bytes);
  }
}

/** Sample codes from base64 of deflated 16-bit numbers. Throws on text that is neither. */
export function decodeTraceSamples(traceYValuesdB: string | null | undefined): Int16Array {
  if (!traceYValuesdB) return new Int16Array();
  const text = atob(traceYValuesdB);
  const bytes = new Uint8Array(text.length);
  for (let i = 0; i < bytes.length; i++) bytes[i] = text.charCodeAt(i);
  const inflated = inflate(bytes);
  return new Int16Array(inflated.buffer, inflated.byteOffset, inflated.length >> 1);
}

/** The points of a compressed trace; none without an index of refraction, which turns times into distances. */
export function expandRawResultToTrace(
  rawResult: RawResult | undefined,
  refrIndex: number | undefined,
  xOffsetKm = 0,
): TraceSample[] {
  if (!rawResult || !refrIndex) return [];
  const km = (seconds: number) => (seconds * SPEED_OF_LIGHT) / (2 * refrIndex) / 1000;
  const codes = decodeTraceSamples(rawResult.traceYValuesdB);
  const scale = rawResult.traceScaledB;
  const offset = rawResult.traceOffsetdB ?? 0;
  const step = km(rawResult.timeSpacingUnitS);
  const start = km(rawResult.timeSpacingOffsetS ?? 0) + xOffsetKm;
  if (!Number.isFinite(step * scale)) return [];

  const trace = new Array<TraceSample>(codes.length);
  for (let i = 0; i < codes.length; i++) trace[i] = { x: start + i * step, y: codes[i]! * scale + offset };
  return trace;
}
