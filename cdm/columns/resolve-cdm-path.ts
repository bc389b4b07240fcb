const steps = new Map<string, readonly (readonly string[])[]>();

/** Alternatives of a path, each as the names and list places on the way. */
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
 * The value at a path such as `tests[0].results.data.length`. Of several alternatives, separated by "||", the first that
 * is there and neither null nor an empty text.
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
