/** Parses a setting: a text with a unit, or a number that already has the unit of the result. */
function parseQuantity(value: unknown, units: Readonly<Record<string, number>>): number {
  if (typeof value === 'number') return value;
  const text = String(value ?? '');
  const [, number, unit = ''] = /^(\d+(?:\.\d+)?)\s*([a-zµμ]*)$/i.exec(text) ?? [];
  const factor = units[unit.toLowerCase()];
  return number && factor ? Number(number) * factor : parseFloat(text) || 0;
}

/**
 * Returns the length of a pulse in nanoseconds. Instruments that were never set up write 0, which no pulse can have; it
 * is read as 100.
 */
export function parsePulseToNs(value: unknown): number {
  const ns = parseQuantity(value, { '': 1, ns: 1, us: 1e3, µs: 1e3, μs: 1e3, ms: 1e6 });
  return ns > 0 ? ns : 100;
}

export const parseRangeToKm = (value: unknown): number => parseQuantity(value, { '': 1, km: 1, m: 1 / 1000 });

export const parseResolutionToM = (value: unknown): number => parseQuantity(value, { '': 1, m: 1, cm: 1 / 100 });
