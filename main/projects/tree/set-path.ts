const refusedKeys = new Set(['__proto__', 'prototype', 'constructor']);

/**
 * Sets a field of a record; dots and square brackets in its name lead into nested records and lists, which are created
 * where they are missing. Answers false, and changes nothing, for a name that would reach into the language itself.
 */
export function setPath(record: object, path: string, value: unknown): boolean {
  const keys = path.match(/[^.[\]]+/g) ?? [];
  if (!keys.length || keys.some((key) => refusedKeys.has(key))) return false;
  let at = record as Record<string, unknown>;
  for (const [position, key] of keys.slice(0, -1).entries()) {
    const next = at[key];
    if (typeof next !== 'object' || next === null) at[key] = /^\d+$/.test(keys[position + 1] ?? '') ? [] : {};
    at = at[key] as Record<string, unknown>;
  }
  at[keys.at(-1) ?? ''] = value;
  return true;
}
