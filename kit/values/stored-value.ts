/** Returns the value that the page has stored under a key, or undefined when there is none or it isn't JSON. */
export function storedValue(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}
