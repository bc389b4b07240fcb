/** Systems take 255 bytes; callers append numbers and endings. */
const MAX_BYTES = 200;
/** Tells names apart that begin alike: a time, and the ending. */
const KEPT_END_LETTERS = 25;

/** A name that every system can store and that stays in its folder. */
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

/** Numbers a name that was given before: "a.json", "a (2).json". */
export function uniqueNames() {
  const usedNames = new Set<string>(); // some systems know no difference of case
  return function uniqueName(name: string): string {
    const dot = name.lastIndexOf('.') > 0 ? name.lastIndexOf('.') : name.length;
    let unique = name;
    for (let count = 2; usedNames.has(unique.toLowerCase()); count++)
      unique = `${name.slice(0, dot)} (${count})${name.slice(dot)}`;
    usedNames.add(unique.toLowerCase());
    return unique;
  };
}
