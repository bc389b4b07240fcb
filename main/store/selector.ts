export type Value = string | number | boolean | null;
/** The field holds the value, is there at all or isn't, or is a list with the value in it. */
export type Condition = Value | { exists: boolean } | { contains: string };
/** Every condition must hold. */
export type Selector = Readonly<Record<string, Condition>>;

export interface Query {
  /** In a list of selectors one must hold. */
  where: Selector | readonly Selector[];
  /** Ascending. */
  sortBy?: string;
  limit?: number;
}

/** The one text by which a field is asked for: an index serves only queries that have exactly its own. */
export function column(field: string): string {
  if (field === '_id') return 'id';
  return `json_extract(body, '${path(field)}')`;
}

/** The condition in SQL; its values are added to `values`, in the order of their question marks. */
export function condition(where: Query['where'], values: (string | number | null)[]): string {
  const selectors: readonly Selector[] = Array.isArray(where) ? where : [where];
  const alternatives = selectors.map((selector) => {
    const tests = Object.entries(selector).map(([field, test]) => conditionOf(field, test, values));
    // A removed document has no body, so the value of a field leaves it out by itself.
    if (!Object.entries(selector).some(([field, test]) => field !== '_id' && typeof test !== 'object')) {
      tests.push('body IS NOT NULL');
    }
    return tests.join(' AND ');
  });
  return alternatives.length ? `(${alternatives.join(' OR ')})` : 'FALSE';
}

function conditionOf(field: string, test: Condition, values: (string | number | null)[]): string {
  if (test !== null && typeof test === 'object') {
    if ('exists' in test) return `json_type(body, '${path(field)}') IS ${test.exists ? 'NOT ' : ''}NULL`;
    values.push(test.contains);
    return `? IN (SELECT value FROM json_each(body, '${path(field)}'))`;
  }
  if (test === null) return `json_type(body, '${path(field)}') = 'null'`;
  values.push(typeof test === 'boolean' ? Number(test) : test);
  return `${column(field)} = ?`;
}

function path(field: string): string {
  if (!/^\w+(\.\w+)*$/.test(field)) throw new Error(`Not a field name: ${field}`);
  return `$.${field}`;
}
