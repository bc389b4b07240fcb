const methods = ['toString', 'valueOf'];

/**
 * Takes members from a document, at any depth, that would make a record fail as soon as a screen writes it as text: no
 * instrument calls a value so. Answers whether there were any.
 */
export function dropMethods(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  let found = false;
  for (const name of methods) if (Object.hasOwn(value, name)) found = Reflect.deleteProperty(value, name);
  for (const inner of Object.values(value)) if (dropMethods(inner)) found = true;
  return found;
}
