/**
 * How a value crosses between the processes: as one line of JSON, followed by the bytes that it holds.
 * `undefined` and `Uint8Array`, which JSON doesn't know, are named in the line by their places.
 */
export interface Packed {
  line: string;
  bytes: readonly Uint8Array[];
}

type Place = readonly (string | number)[];
interface Line {
  value: unknown;
  undefined?: Place[];
  bytes?: { place: Place; length: number }[];
}

export function pack(value: unknown): Packed {
  const missing: Place[] = [];
  const bytes: { place: Place; data: Uint8Array }[] = [];

  /** Answers the same value, or a copy without its bytes. */
  function withoutBytes(part: unknown, place: Place): unknown {
    if (part === undefined) missing.push(place);
    if (typeof part !== 'object' || part === null) return part;
    if (ArrayBuffer.isView(part)) {
      bytes.push({ place, data: new Uint8Array(part.buffer, part.byteOffset, part.byteLength) });
      return null;
    }
    let copy: Record<string, unknown> | undefined;
    for (const [key, inner] of Object.entries(part)) {
      if (typeof inner !== 'object' && inner !== undefined) continue;
      const plain = withoutBytes(inner, [...place, key]);
      if (plain === inner) continue;
      copy ??= (Array.isArray(part) ? [...part] : { ...part }) as Record<string, unknown>;
      copy[key] = plain;
    }
    return copy ?? part;
  }

  const line: Line = { value: withoutBytes(value, []) };
  if (missing.length) line.undefined = missing;
  if (bytes.length) line.bytes = bytes.map(({ place, data }) => ({ place, length: data.length }));
  return { line: JSON.stringify(line), bytes: bytes.map(({ data }) => data) };
}

/** `following` holds the bytes that came after the line. */
export function unpack(line: string, following: Uint8Array = new Uint8Array()): unknown {
  const { undefined: missing = [], bytes = [], ...rest } = JSON.parse(line) as Line;
  const root = { value: rest.value } as Record<string, unknown>;
  for (const place of missing) put(root, place, undefined);
  let start = 0;
  for (const { place, length } of bytes) put(root, place, following.slice(start, (start += length)));
  return root['value'];
}

function put(root: Record<string, unknown>, place: Place, value: unknown) {
  let holder = root;
  let key: string | number = 'value';
  for (const next of place) {
    holder = holder[key] as Record<string, unknown>;
    key = next;
  }
  holder[key] = value;
}

/** The line and its bytes as one piece. */
export function toFrame({ line, bytes }: Packed): Uint8Array {
  const head = new TextEncoder().encode(`${line}\n`);
  const frame = new Uint8Array(bytes.reduce((size, part) => size + part.length, head.length));
  let at = 0;
  for (const part of [head, ...bytes]) {
    frame.set(part, at);
    at += part.length;
  }
  return frame;
}

export function fromFrame(frame: Uint8Array): unknown {
  const end = frame.indexOf(10); // JSON holds no raw line break
  return unpack(new TextDecoder().decode(frame.subarray(0, end)), frame.subarray(end + 1));
}
