import { crc32, deflateSync } from 'node:zlib';

/** A pixel is a byte of grey, or four bytes: red, green, blue and opacity. */
const pixelKinds = { grey: { code: 0, bytes: 1 }, rgba: { code: 6, bytes: 4 } } as const;

/** Returns a PNG file of these pixels, which come row after row. */
export function pngFile(width: number, height: number, kind: keyof typeof pixelKinds, pixels: Uint8Array): Buffer {
  const { code, bytes } = pixelKinds[kind];
  const rowBytes = bytes * width;
  const rows = Buffer.alloc(height * (1 + rowBytes)); // each row begins with its filter: 0, none
  for (let row = 0; row < height; row++)
    rows.set(pixels.subarray(row * rowBytes, (row + 1) * rowBytes), row * (1 + rowBytes) + 1);
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, code], 8); // 8 bits for each value
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows, { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(name: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), content]);
  const length = Buffer.alloc(4);
  const checksum = Buffer.alloc(4);
  length.writeUInt32BE(content.length);
  checksum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, checksum]);
}
