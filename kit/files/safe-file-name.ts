/** A name that every system can store and that stays in its folder. */
export function safeFileName(name: string): string {
  const safe = name
    .replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
    .replace(/^\s+|[\s.]+$/g, '')
    .replace(/^(con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i, '_$1');
  return safe || '_';
}

/** Numbers a name that was given before: "a.json", "a (2).json". */
export function uniqueNames() {
  const given = new Set<string>(); // some systems know no difference of case
  return (name: string): string => {
    const dot = name.lastIndexOf('.') > 0 ? name.lastIndexOf('.') : name.length;
    let unique = name;
    for (let count = 2; given.has(unique.toLowerCase()); count++)
      unique = `${name.slice(0, dot)} (${count})${name.slice(dot)}`;
    given.add(unique.toLowerCase());
    return unique;
  };
}
