/**
 * A value on its way between the processes: a line of JSON, followed by the bytes of its `Uint8Array`s. JSON has
 * neither these nor `undefined`, so the line also lists where they belong.
 */
export interface Packed {
  line: string;
  bytes: readonly Uint8Array[];
}

type Path = readonly (string | number)[];
interface Line {
  value: unknown;
  undefined?: Path[];
  bytes?: { path: Path; length: number }[];
}

export function pack(value: unknown): Packed {
  const missing: Path[] = [];
  const bytes: { path: Path; data: Uint8Array }[] = [];

  /** Returns the item itself, or a copy without its bytes if it has any. */
  function withoutBytes(item: unknown, path: Path): unknown {
    if (item === undefined) missing.push(path);
    if (typeof item !== 'object' || item === null) return item;
    if (ArrayBuffer.isView(item)) {
      bytes.push({ path, data: new Uint8Array(item.buffer, item.byteOffset, item.byteLength) });
      return null;
    }
    let copy: Record<string, unknown> | undefined;
    for (const [key, inner] of Object.entries(item)) {
      if (typeof inner !== 'object' && inner !== undefined) continue;
      const plain = withoutBytes(inner, [...path, key]);
      if (plain === inner) continue;
      copy ??= (Array.isArray(item) ? [...item] : { ...item }) as Record<string, unknown>;
      copy[key] = plain;
    }
    return copy ?? item;
  }

  const line: Line = { value: withoutBytes(value, []) };
  if (missing.length) line.undefined = missing;
  if (bytes.length) line.bytes = bytes.map(({ path, data }) => ({ path, length: data.length }));
  return { line: JSON.stringify(line), bytes: bytes.map(({ data }) => data) };
}

/** `following` are the bytes that came after the line. */
export function unpack(line: string, following: Uint8Array = new Uint8Array()): unknown {
  const { undefined: missing = [], bytes = [], ...rest } = JSON.parse(line) as Line;
  const root = { value: rest.value } as Record<string, unknown>;
  for (const path of missing) setAt(root, path, undefined);
  let start = 0;
  for (const { path, length } of bytes) {
    setAt(root, path, following.slice(start, start + length));
    start += length;
  }
  return root['value'];
}

function setAt(root: Record<string, unknown>, path: Path, value: unknown) {
  let holder = root;
  let key: string | number = 'value';
  for (const next of path) {
    holder = holder[key] as Record<string, unknown>;
    key = next;
  }
  holder[key] = value;
}

/** Returns the line and its bytes in one piece. */
export function toFrame({ line, bytes }: Packed): Uint8Array {
  const head = new TextEncoder().encode(`${line}\n`);
  const frame = new Uint8Array(bytes.reduce((size, part) => size + part.length, head.length));
  let offset = 0;
  for (const part of [head, ...bytes]) {
    frame.set(part, offset);
    offset += part.length;
  }
  return frame;
}

export function fromFrame(frame: Uint8Array): unknown {
  const end = frame.indexOf(10); // the JSON itself contains no raw line break
  return unpack(new TextDecoder().decode(frame.subarray(0, end)), frame.subarray(end + 1));
}
