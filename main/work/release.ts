/**
 * Gives the memory of byte arrays back at once; nobody may use them any more. Left to the engine, each thread would
 * gather 64 MB of them, and fresh memory takes longer than most work with it.
 */
export function release(...arrays: readonly Uint8Array[]): void {
  for (const { buffer } of arrays) if (isOwn(buffer)) buffer.transfer(0);
}

/** Short arrays share their memory. */
export const isOwn = (buffer: ArrayBufferLike): buffer is ArrayBuffer =>
  buffer instanceof ArrayBuffer && buffer.byteLength > Buffer.poolSize;
