const refusedKeys = new Set(['__proto__', 'prototype', 'constructor']);

/**
 * Sets the field at a path like `settings.levels[2].name`, and creates records and lists that are missing on the way.
 * Returns false and changes nothing when the path leads to a prototype, or would make a list longer by more than one.
 */
export function setPath(record: object, path: string, value: unknown): boolean {
  const keys = path.match(/[^.[\]]+/g) ?? [];
  if (!keys.length || keys.some((key) => refusedKeys.has(key)) || !canSet(record, keys)) return false;
  let holder = record as Record<string, unknown>;
  for (const [index, key] of keys.slice(0, -1).entries()) {
    const inner = holder[key];
    if (typeof inner !== 'object' || inner === null) holder[key] = emptyHolder(keys[index + 1]);
    holder = holder[key] as Record<string, unknown>;
  }
  holder[keys.at(-1) ?? ''] = value;
  return true;
}

function canSet(value: unknown, [key = '', ...innerKeys]: readonly string[]): boolean {
  const holder = typeof value === 'object' && value !== null ? value : emptyHolder(key);
  if (Array.isArray(holder) && !(isIndex(key) && Number(key) <= holder.length)) return false;
  return !innerKeys.length || canSet((holder as Record<string, unknown>)[key], innerKeys);
}

/** Returns a list for an index, a record for any other key. */
const emptyHolder = (key = '') => (isIndex(key) ? [] : {});
const isIndex = (key: string) => /^\d+$/.test(key);
