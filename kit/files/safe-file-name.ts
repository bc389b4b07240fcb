/** Systems allow 255 bytes, but callers append numbers and endings. */
const MAX_BYTES = 200;
/** How much of the end a shortened name keeps. Names that begin alike often end in different times. */
const KEPT_END_LETTERS = 25;

/** Returns a name that every system can store, and that can't lead to another folder. */
export function safeFileName(name: string): string {
  const safe = shortened(name)
    .replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
    .replace(/^\s+|[\s.]+$/g, '')
    .replace(/^(con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i, '_$1');
  return safe || '_';
}

function shortened(name: string): string {
  const encoder = new TextEncoder();
  if (encoder.encode(name).length <= MAX_BYTES) return name;
  const end = `…${[...name].slice(-KEPT_END_LETTERS).join('')}`;
  const { read } = encoder.encodeInto(name, new Uint8Array(MAX_BYTES - encoder.encode(end).length));
  return name.slice(0, read) + end;
}

/** Returns a function that makes names unique. When "a.json" comes again, it becomes "a (2).json". */
export function uniqueNames() {
  const usedNames = new Set<string>(); // in lower case, as some systems ignore case
  return function uniqueName(name: string): string {
    const dot = name.lastIndexOf('.') > 0 ? name.lastIndexOf('.') : name.length;
    let unique = name;
    for (let count = 2; usedNames.has(unique.toLowerCase()); count++)
      unique = `${name.slice(0, dot)} (${count})${name.slice(dot)}`;
    usedNames.add(unique.toLowerCase());
    return unique;
  };
}
