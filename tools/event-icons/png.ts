import { crc32, deflateSync } from 'node:zlib';

/** A PNG file of one colour (`rrggbb`), opaque as far as `alpha` says for each pixel. */
export function png(width: number, height: number, color: string, alpha: Uint8Array): Buffer {
  const rgb = Buffer.from(color, 'hex');
  const rows = Buffer.alloc(height * (1 + 4 * width)); // each row begins with its filter: 0, none
  alpha.forEach((value, i) => {
    const at = Math.floor(i / width) * (1 + 4 * width) + 1 + 4 * (i % width);
    rgb.copy(rows, at);
    rows[at + 3] = value;
  });
  const size = Buffer.alloc(8);
  size.writeUInt32BE(width, 0);
  size.writeUInt32BE(height, 4);
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', Buffer.concat([size, Buffer.from([8, 6, 0, 0, 0])])), // 8 bits, RGBA
    chunk('IDAT', deflateSync(rows, { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  const frame = Buffer.alloc(4);
  frame.writeUInt32BE(data.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(crc32(body));
  return Buffer.concat([frame, body, sum]);
}
