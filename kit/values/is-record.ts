/** Whether a value from outside is an object with members. A list isn't. */
export const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Returns the records in a list from outside. A value that isn't a list has none. */
export const recordsOf = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : []);
