import { type FileHandle, open } from 'node:fs/promises';
import { promisify } from 'node:util';
import { constants, crc32, deflateRaw } from 'node:zlib';
import { directory, localHeader, type EntryFacts } from './zip-records.ts';

/** Compressed each by itself, several at a time: an archive takes as long as the compression does. */
const PIECE = 1024 * 1024;
const AT_ONCE = 4;
/** Ends a stream of compressed data that has no more to say. */
const LAST_BLOCK = Uint8Array.of(3, 0);

const deflate = promisify<Uint8Array, object, Buffer>(deflateRaw);
const compress = (bytes: Buffer) => deflate(bytes, { level: 6, finishFlush: constants.Z_SYNC_FLUSH });

/** Writes an archive with one entry, whose text comes bit by bit, and waits until the disk has it. */
export async function writeZip(path: string, name: string, text: AsyncIterable<string>): Promise<EntryFacts> {
  const facts: EntryFacts = { name, crc: 0, compressed: 0, size: 0 };
  const file = await open(path, 'w');
  try {
    const start = localHeader(facts);
    await file.writeFile(start);
    await writeCompressed(file, pieces(text), facts);
    await file.writeFile(directory(facts, start.length + facts.compressed));
    const filled = localHeader(facts);
    await file.write(filled, 0, filled.length, 0);
    await file.sync();
    return facts;
  } finally {
    await file.close();
  }
}

async function writeCompressed(file: FileHandle, bytes: AsyncIterable<Buffer>, facts: EntryFacts): Promise<void> {
  const write = async (data: Uint8Array) => {
    await file.writeFile(data);
    facts.compressed += data.length;
  };
  const waiting: Promise<Buffer>[] = [];
  for await (const piece of bytes) {
    facts.crc = crc32(piece, facts.crc);
    facts.size += piece.length;
    waiting.push(compress(piece));
    const first = waiting.length === AT_ONCE ? waiting.shift() : undefined;
    if (first) await write(await first);
  }
  for (const compressed of waiting) await write(await compressed);
  await write(LAST_BLOCK);
}

async function* pieces(text: AsyncIterable<string>): AsyncGenerator<Buffer> {
  let parts: Buffer[] = [];
  let length = 0;
  for await (const part of text) {
    const bytes = Buffer.from(part);
    parts.push(bytes);
    length += bytes.length;
    if (length < PIECE) continue;
    yield Buffer.concat(parts);
    [parts, length] = [[], 0];
  }
  yield Buffer.concat(parts);
}
