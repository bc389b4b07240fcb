import { tooLarge } from '../../work/memory-limits.ts';
import { MAX_TEXT_BYTES } from '../../files/zip/read-zip.ts';

const QUOTE = 0x22;
const BACKSLASH = 0x5c;
const OPENING = new Set([0x5b, 0x7b]);
const CLOSING = new Set([0x5d, 0x7d]);

/** Yields the text of each object in a JSON array, so that only one of them is in memory. */
export async function* splitArray(chunks: Iterable<Buffer> | AsyncIterable<Buffer>): AsyncGenerator<Buffer> {
  let depth = 0;
  let inText = false;
  /** Whether the last chunk ended with a backslash that escapes the first character of the next chunk. */
  let escaped = false;
  let parts: Buffer[] = [];
  let length = 0;
  let begun = false;

  for await (const chunk of chunks) {
    let start = 0;
    for (let index = 0; index < chunk.length; index++) {
      if (inText) {
        // Nearly all bytes are in long texts, and `indexOf` finds their end far quicker than a loop.
        const quote = chunk.indexOf(QUOTE, index);
        const end = quote < 0 ? chunk.length : quote;
        let backslashes = 0;
        while (end - backslashes > index && chunk[end - backslashes - 1] === BACKSLASH) backslashes++;
        if (backslashes === end - index && escaped) backslashes++;
        escaped = quote < 0 && backslashes % 2 === 1;
        inText = quote < 0 || backslashes % 2 === 1;
        index = end;
        continue;
      }
      const byte = chunk[index] ?? 0;
      if (byte === QUOTE) inText = true;
      else if (OPENING.has(byte)) {
        if (depth === 1) start = index;
        depth++;
        begun = true;
      } else if (CLOSING.has(byte)) {
        depth--;
        if (depth !== 1) continue;
        parts.push(chunk.subarray(start, index + 1));
        yield parts.length > 1 ? Buffer.concat(parts) : parts[0]!;
        parts = [];
        length = 0;
      }
    }
    if (depth < 2) continue;
    parts.push(chunk.subarray(start));
    length += chunk.length - start;
    if (length > MAX_TEXT_BYTES) throw tooLarge();
  }
  if (!begun || depth !== 0) throw new Error('The archive is damaged.');
}
