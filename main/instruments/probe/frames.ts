import { MAX_FILE_BYTES } from '../../files/max-file-bytes.ts';
import { fitsInMemory } from '../../work/memory-limits.ts';

/** The letter J, for a value in JSON. No other type is known. */
const JSON_TYPE = 0x4a;
/**
 * When the first byte of a length has this bit, the length itself is in the next bytes. The other bits say in how many.
 */
const LONG_LENGTH = 0x80;

/**
 * Reads frames of type, length and value from pieces that can end anywhere. The returned function takes a piece, and
 * returns whether the last frame is still incomplete. `onJson` gets undefined for a value that is too large.
 */
export function readFrames(onJson: (json?: string) => void, onUnknown: (type: number) => void) {
  let pieces: Buffer[] = []; // joined only when a frame is complete: joining after each piece takes seconds
  let size = 0;
  let needed = 0;

  return function receive(piece: Buffer): boolean {
    pieces.push(piece);
    size += piece.length;
    while (size >= needed && size > 0) {
      const received = Buffer.concat(pieces);
      const { start, end } = boundsOf(received);
      const isJson = received[0] === JSON_TYPE;
      const canBeRead = isJson && end - start <= MAX_FILE_BYTES;
      if (canBeRead && size < end) {
        pieces = [received];
        needed = end;
        return true;
      }
      // Data that can't be read is dropped completely: it doesn't show where the next frame begins.
      const rest = canBeRead ? received.subarray(end) : Buffer.alloc(0);
      pieces = rest.length ? [rest] : [];
      size = rest.length;
      needed = 0;
      if (!isJson) onUnknown(received[0] ?? 0);
      else if (canBeRead && fitsInMemory(received.subarray(start, end))) onJson(received.toString('utf8', start, end));
      else onJson(undefined);
    }
    return size > 0;
  };
}

/** Returns where the value begins and ends. Until its length has arrived, `end` lies behind the last byte. */
function boundsOf(frame: Buffer): { start: number; end: number } {
  const first = frame[1];
  if (first === undefined) return { start: 2, end: 2 };
  if (first < LONG_LENGTH) return { start: 2, end: 2 + first };
  const start = 2 + (first - LONG_LENGTH);
  const length = frame.subarray(2, start).reduce((sum, byte) => sum * 256 + byte, 0);
  return { start, end: frame.length < start ? start : start + length };
}
