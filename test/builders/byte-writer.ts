/** Writes the little-endian fields that the file readers read with `Fields`. */
export class ByteWriter {
  readonly #parts: Uint8Array[] = [];

  u16 = (value: number) => this.#number(2, (view) => view.setUint16(0, value, true));
  i16 = (value: number) => this.#number(2, (view) => view.setInt16(0, value, true));
  u32 = (value: number) => this.#number(4, (view) => view.setUint32(0, value, true));
  i32 = (value: number) => this.#number(4, (view) => view.setInt32(0, value, true));

  characters(text: string): this {
    return this.bytes(new TextEncoder().encode(text));
  }

  text(text: string): this {
    return this.characters(`${text}\0`);
  }

  bytes(bytes: Uint8Array): this {
    this.#parts.push(bytes);
    return this;
  }

  done(): Uint8Array {
    return new Uint8Array(Buffer.concat(this.#parts));
  }

  #number(size: number, write: (view: DataView) => void): this {
    const bytes = new Uint8Array(size);
    write(new DataView(bytes.buffer));
    return this.bytes(bytes);
  }
}
