import { Fields } from '../fields.ts';

export interface Block {
  readonly name: string;
  readonly start: number;
  readonly end: number;
}

export interface RecordMap {
  readonly version: 1 | 2;
  readonly start: number;
  /** Where the last block ends; beyond the file when the record was cut short. */
  readonly end: number;
  readonly blocks: readonly Block[];
}

const MAX_MAP_BYTES = 64 * 1024;
const mapName = [0x4d, 0x61, 0x70, 0]; // "Map"

/** Reads the list of blocks at the start of a record. Returns undefined when no record starts there. */
export function readMap(bytes: Uint8Array, start: number): RecordMap | undefined {
  const version = mapName.every((byte, i) => bytes[start + i] === byte) ? 2 : 1;
  const fields = new Fields(bytes, start, bytes.length);
  if (version === 2) fields.text();
  fields.u16(); // revision
  const size = fields.u32();
  const count = fields.u16();
  if (fields.damaged || size > MAX_MAP_BYTES || start + size > bytes.length || count < 2 || count > 256) return;

  const entries = new Fields(bytes, fields.at, start + size);
  const blocks: Block[] = [];
  let end = start + size;
  while (blocks.length < count - 1) {
    const name = entries.text();
    entries.u16(); // revision
    const blockSize = entries.u32();
    if (entries.damaged || !/^[\x20-\x7e]{1,64}$/.test(name)) return;
    blocks.push({ name, start: end, end: end + blockSize });
    end += blockSize;
  }
  return { version, start, end, blocks };
}
