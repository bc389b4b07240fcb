const metresPerUnit: Readonly<Record<string, number>> = {
  km: 1000,
  meters: 1,
  feet: 0.3048,
  m: 1,
  ft: 0.3048,
  in: 0.0254,
};

export function convertLength(value: number, from: string, to: string): number {
  const metresPerFrom = metresPer(from);
  const metresPerTo = metresPer(to);
  if (!metresPerFrom || !metresPerTo) throw new Error('Invalid units. Supported units are: km, meters, feet');
  return (value * metresPerFrom) / metresPerTo;
}

const metresPer = (unit: string) => (Object.hasOwn(metresPerUnit, unit) ? metresPerUnit[unit] : undefined);
