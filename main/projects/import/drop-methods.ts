const methods = ['toString', 'valueOf'];

/** No document has a fifth of it; what reads documents calls itself for each. */
const MOST_LEVELS = 100;

/**
 * Takes members from a document, at any depth, that would make a record fail as soon as a screen writes it as text: no
 * instrument calls a value so. Answers whether there were any; throws for a document that goes deeper than any real one.
 */
export function dropMethods(value: unknown, levels = MOST_LEVELS): boolean {
  if (typeof value !== 'object' || value === null) return false;
  if (!levels) throw new RangeError(`More than ${MOST_LEVELS} levels`);
  let found = false;
  for (const name of methods) if (Object.hasOwn(value, name)) found = Reflect.deleteProperty(value, name);
  for (const inner of Object.values(value)) if (dropMethods(inner, levels - 1)) found = true;
  return found;
}
