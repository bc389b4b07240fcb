const utf8 = new TextDecoder('utf-8', { fatal: true });
const windows1252 = new TextDecoder('windows-1252');

// Instruments write much less. These limits reduce the work when all traces of a hostile file share a large block.
const MAX_TEXT_BYTES = 32 * 1024;
const MAX_LIST_ITEMS = 1000;

/**
 * Reads the fields of one block in turn, and never beyond its end. A field that doesn't fit is read as 0 or empty and
 * sets `damaged`, so that the reader of a block needs to check only this flag at the end.
 */
export class Fields {
  damaged = false;
  at: number;
  readonly #bytes: Uint8Array;
  readonly #view: DataView;
  readonly #end: number;

  constructor(bytes: Uint8Array, start: number, end: number) {
    this.#bytes = bytes;
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    this.at = start;
    this.#end = Math.min(end, bytes.length);
  }

  u16 = () => this.#number(2, (at) => this.#view.getUint16(at, true));
  i16 = () => this.#number(2, (at) => this.#view.getInt16(at, true));
  u32 = () => this.#number(4, (at) => this.#view.getUint32(at, true));
  i32 = () => this.#number(4, (at) => this.#view.getInt32(at, true));

  /** Reads a fixed number of characters. */
  characters(length: number): string {
    return decodeText(this.bytes(length));
  }

  /** Reads characters up to a zero byte. */
  text(): string {
    const zero = this.#bytes.indexOf(0, this.at);
    if (this.damaged || zero < 0 || zero >= this.#end || zero - this.at > MAX_TEXT_BYTES) {
      this.damaged = true;
      return '';
    }
    const text = decodeText(this.#bytes.subarray(this.at, zero));
    this.at = zero + 1;
    return text;
  }

  bytes(length: number): Uint8Array {
    if (!this.holds(length)) this.damaged = true;
    if (this.damaged) return new Uint8Array();
    this.at += length;
    return this.#bytes.subarray(this.at - length, this.at);
  }

  /** Reads a list of `count` items, but first checks that the rest of the block has room for them. */
  list<T>(count: number, minItemBytes: number, read: () => T): T[] {
    if (count > MAX_LIST_ITEMS || !this.holds(count * minItemBytes)) this.damaged = true;
    const items: T[] = [];
    while (!this.damaged && items.length < count) items.push(read());
    return items;
  }

  holds(length: number): boolean {
    return this.at + length <= this.#end;
  }

  #number(size: number, read: (at: number) => number): number {
    if (!this.holds(size)) this.damaged = true;
    if (this.damaged) return 0;
    this.at += size;
    return read(this.at - size);
  }
}

/** Records declare no encoding: newer instruments write UTF-8, older ones their Windows code page. */
function decodeText(bytes: Uint8Array): string {
  let text: string;
  try {
    text = utf8.decode(bytes);
  } catch {
    text = windows1252.decode(bytes);
  }
  return text.trimEnd();
}
