/** Returns a copy without the members that are undefined. JSON would drop them too. */
export function withoutAbsent<Record extends object>(record: Record): Record {
  const copy = { ...record };
  for (const member in copy) if (copy[member] === undefined) delete copy[member];
  return copy;
}
