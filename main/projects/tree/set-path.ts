const refusedKeys = new Set(['__proto__', 'prototype', 'constructor']);

/**
 * Sets a field of a record; dots and square brackets in its name lead into nested records and lists, which are created
 * where they are missing. Returns false, and changes nothing, for a name that would reach into the language itself, or
 * that would make a list longer by more than one.
 */
export function setPath(record: object, path: string, value: unknown): boolean {
  const keys = path.match(/[^.[\]]+/g) ?? [];
  if (!keys.length || keys.some((key) => refusedKeys.has(key)) || !fits(record, keys)) return false;
  let at = record as Record<string, unknown>;
  for (const [position, key] of keys.slice(0, -1).entries()) {
    const next = at[key];
    if (typeof next !== 'object' || next === null) at[key] = isPlace(keys[position + 1] ?? '') ? [] : {};
    at = at[key] as Record<string, unknown>;
  }
  at[keys.at(-1) ?? ''] = value;
  return true;
}

function fits(holder: unknown, [key = '', ...deeper]: readonly string[]): boolean {
  const made = isPlace(key) ? [] : {};
  const there = typeof holder === 'object' && holder !== null ? holder : made;
  if (Array.isArray(there) && !(isPlace(key) && Number(key) <= there.length)) return false;
  return !deeper.length || fits((there as Record<string, unknown>)[key], deeper);
}

const isPlace = (key: string) => /^\d+$/.test(key);
