import type { SorOptions } from './sor-blocks.ts';
import { sorFile } from './sor-file.ts';

/** Several records in one file, such as one fibre at several wavelengths. */
export function msorFile(...records: readonly Partial<SorOptions>[]): Uint8Array {
  return new Uint8Array(Buffer.concat(records.map(sorFile)));
}
