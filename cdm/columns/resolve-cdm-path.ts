const steps = new Map<string, readonly (readonly string[])[]>();

/** Returns the alternatives of a path, each as a list of member names and indices. */
function stepsOf(cdmPath: string): readonly (readonly string[])[] {
  let known = steps.get(cdmPath);
  if (!known) {
    known = cdmPath.split('||').map((path) => path.trim().match(/[^.[\]]+/g) ?? []);
    steps.set(cdmPath, known);
  }
  return known;
}

function valueAt(record: unknown, path: readonly string[]): unknown {
  let value = record;
  for (const step of path) {
    if (typeof value !== 'object' || value === null || !Object.hasOwn(value, step)) return undefined;
    value = (value as Record<string, unknown>)[step];
  }
  return value;
}

/**
 * Returns the value at a path such as `tests[0].results.data.length`. If the path has alternatives, separated by "||",
 * it is the first value that exists and is neither null nor an empty text.
 */
export function resolveCdmPath(record: unknown, cdmPath: string | undefined): unknown {
  if (!cdmPath) return undefined;
  const [first = [], ...others] = stepsOf(cdmPath);
  if (!others.length) return valueAt(record, first);
  for (const path of [first, ...others]) {
    const value = valueAt(record, path);
    if (value !== undefined && value !== null && value !== '') return value;
  }
  return undefined;
}
