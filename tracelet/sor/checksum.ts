import type { Fields } from '../fields.ts';

const table = Uint16Array.from({ length: 256 }, (_, byte) => {
  let sum = byte << 8;
  for (let bit = 0; bit < 8; bit++) sum = sum & 0x8000 ? (sum << 1) ^ 0x1021 : sum << 1;
  return sum;
});

/** CRC-16 with polynomial 0x1021 and start 0xFFFF, neither reflected nor inverted. */
export function crc16(bytes: Uint8Array): number {
  let sum = 0xffff;
  for (let i = 0; i < bytes.length; i++) sum = ((sum << 8) & 0xffff) ^ table[(sum >> 8) ^ bytes[i]!]!;
  return sum;
}

/** Whether the stored number fits everything before it. Some makers use a method of their own, so it never refuses. */
export function storedChecksum(bytes: Uint8Array, recordStart: number, fields: Fields): boolean {
  const covered = bytes.subarray(recordStart, fields.at);
  return fields.u16() === crc16(covered);
}
