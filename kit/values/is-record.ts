/** For what comes from outside: whether it has members to ask for. Lists have none. */
export const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The members of a list from outside that are records; none of what is no list. */
export const recordsOf = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : []);
