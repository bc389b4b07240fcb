/**
 * Frees the memory of byte arrays at once; they can't be used afterwards. Otherwise each thread would collect 64 MB of
 * them before the engine frees any, which makes the work slower.
 */
export function release(...arrays: readonly Uint8Array[]): void {
  for (const { buffer } of arrays) if (isOwn(buffer)) buffer.transfer(0);
}

/** Returns whether the memory belongs to a single array. Node keeps several short arrays in one buffer. */
export const isOwn = (buffer: ArrayBufferLike): buffer is ArrayBuffer =>
  buffer instanceof ArrayBuffer && buffer.byteLength > Buffer.poolSize;
