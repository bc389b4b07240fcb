import { roundNumber } from '#cdm';
import type { Quantity } from '#readings/events/event-table';

export const quantities: Readonly<Record<Quantity, { readonly label: string; readonly decimals: number }>> = {
  loss: { label: $localize`Loss (dB)`, decimals: 3 },
  reflectance: { label: $localize`Reflectance (dB)`, decimals: 2 },
  slope: { label: $localize`Slope (dB/km)`, decimals: 3 },
  attenuation: { label: $localize`Att. (dB/km)`, decimals: 3 },
  cumulative: { label: $localize`Cum. loss (dB)`, decimals: 3 },
};

/** The shortest text of a value, and what it lacks to three decimals: so all points of a column stand in line. */
export function valueText(value: number, quantity: Quantity) {
  const text = String(roundNumber(value, quantities[quantity].decimals) || 0); // "|| 0" drops the sign of -0
  return { text, lacks: Number(text).toFixed(3).slice(text.length) };
}
