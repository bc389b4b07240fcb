import { crc16 } from '../../tracelet/sor/checksum.ts';
import { ByteWriter } from './byte-writer.ts';

/** Returns a record: the map of the blocks, the blocks, the checksum. Several blocks may have the same name. */
export function sorRecord(
  version: 1 | 2,
  blocks: readonly (readonly [name: string, content: Uint8Array])[],
): Uint8Array {
  const named = (name: string, content: Uint8Array) =>
    version === 2 ? new ByteWriter().text(name).bytes(content).done() : content;
  const bodies = [...blocks, ['Cksum', new Uint8Array(2)] as const].map(
    ([name, content]) => [name, named(name, content)] as const,
  );
  const mapSize = bodies.reduce((size, [name]) => size + name.length + 7, version === 2 ? 12 : 8);
  const record = new ByteWriter();
  if (version === 2) record.text('Map');
  record
    .u16(version * 100)
    .u32(mapSize)
    .u16(bodies.length + 1);
  for (const [name, body] of bodies)
    record
      .text(name)
      .u16(version * 100)
      .u32(body.length);
  for (const [, body] of bodies) record.bytes(body);

  const bytes = record.done();
  new DataView(bytes.buffer).setUint16(bytes.length - 2, crc16(bytes.subarray(0, -2)), true);
  return bytes;
}
