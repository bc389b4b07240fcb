import { deflateRawSync } from 'node:zlib';
import { pack, toFrame } from '#bridge/values';

/** The page fetches values with more characters than this. Shorter ones arrive faster in a message. */
export const MAX_MESSAGE_LENGTH = 1_000_000;
/** The browser reads several short pieces faster than a long one, and a piece of 100 MiB would make it exit. */
const PIECE_BYTES = 400_000;
/** Longer lists are sent in slices. */
const MAX_UNSLICED_ITEMS = 500;
const SLICE_BYTES = 1_000_000;
const MAX_SLICE_ITEMS = 2000;

/** A packed value, or one slice of a long list. The last one ends the parcel. */
interface Frame {
  data: Uint8Array;
  last: boolean;
}
/** A part of a frame. */
export interface Piece {
  /** 206: more of the same frame follows. 201: another frame follows. 200: this piece ends the parcel. */
  status: 200 | 201 | 206;
  body: Uint8Array;
}

/** Values that are too large for a message. They wait here until the page fetches them, piece by piece. */
export class Parcels {
  private readonly waiting = new Map<string, Iterator<Piece, undefined>>();
  private count = 0;

  add(frames: Iterable<Frame>): string {
    this.count++;
    const id = String(this.count);
    this.waiting.set(id, pieces(frames));
    return id;
  }

  nextPiece(id: string): Piece | undefined {
    const piece = this.waiting.get(id)?.next().value;
    if (!piece || piece.status === 200) this.waiting.delete(id);
    return piece;
  }

  /** Call this when the page has been reloaded: the old page can't fetch its parcels any more. */
  clear() {
    this.waiting.clear();
  }
}

function* pieces(frames: Iterable<Frame>): Generator<Piece, undefined> {
  for (const { data, last } of frames)
    for (let start = 0; start < data.length; start += PIECE_BYTES) {
      const isEndOfFrame = start + PIECE_BYTES >= data.length;
      const statusAtEnd = last ? 200 : 201;
      yield { status: isEndOfFrame ? statusAtEnd : 206, body: data.subarray(start, start + PIECE_BYTES) };
    }
  return undefined;
}

export const isLongList = (value: unknown): value is readonly unknown[] =>
  Array.isArray(value) && value.length > MAX_UNSLICED_ITEMS;

/**
 * Yields slices of about equal size. Each is packed only when the page asks for it, so that neither process is blocked
 * for long. Items of a list repeat names and values, so compressed slices arrive in a fraction of the time.
 */
export function* slices(list: readonly unknown[]): Generator<Frame> {
  let start = 0;
  let items = 1;
  while (start < list.length) {
    const frame = toFrame(pack(list.slice(start, start + items)));
    start += items;
    yield { data: deflateRawSync(frame, { level: 1 }), last: start >= list.length };
    const itemsThatFit = Math.floor((items * SLICE_BYTES) / frame.length);
    items = Math.max(1, Math.min(MAX_SLICE_ITEMS, items * 100, itemsThatFit));
  }
}
