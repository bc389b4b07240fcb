import { constants, deflateSync } from 'node:zlib';

/**
 * Compresses 16-bit sample codes as documents store them. Noise hardly repeats, so the search for repetitions is left
 * out: run lengths alone give the same size in a third of the time.
 */
export function packSampleCodes(codes: Int16Array | Uint16Array): string {
  const bytes = new Uint8Array(codes.buffer, codes.byteOffset, codes.byteLength);
  return deflateSync(bytes, { strategy: constants.Z_RLE }).toString('base64');
}
