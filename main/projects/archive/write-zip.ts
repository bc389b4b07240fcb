import { open } from 'node:fs/promises';
import { pipeline } from 'node:stream/promises';
import { crc32, createDeflateRaw } from 'node:zlib';
import { directory, localHeader, type EntryFacts } from './zip-records.ts';

/** Writes an archive with one entry, whose text comes piece by piece, and waits until the disk has it. */
export async function writeZip(path: string, name: string, text: AsyncIterable<string>): Promise<EntryFacts> {
  const facts: EntryFacts = { name, crc: 0, compressed: 0, size: 0 };
  const file = await open(path, 'w');
  try {
    const start = localHeader(facts);
    await file.write(start);
    await pipeline(
      async function* () {
        for await (const piece of text) {
          const bytes = Buffer.from(piece);
          facts.crc = crc32(bytes, facts.crc);
          facts.size += bytes.length;
          yield bytes;
        }
      },
      createDeflateRaw({ level: 6 }),
      async (chunks: AsyncIterable<Buffer>) => {
        for await (const chunk of chunks) {
          await file.writeFile(chunk);
          facts.compressed += chunk.length;
        }
      },
    );
    await file.writeFile(directory(facts, start.length + facts.compressed));
    const filled = localHeader(facts);
    await file.write(filled, 0, filled.length, 0);
    await file.sync();
    return facts;
  } finally {
    await file.close();
  }
}
