/** Returns what the page's storage has under a key, or undefined when there is nothing, or no JSON. */
export function storedValue(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}
