import { convertDistanceFromKm, isLossProfile, LINK_LOSS_SENTINEL, type DistanceUnit } from '#cdm';
import { normalizeDirection } from '#readings/trace/trace-label';
import { lengthText, numberText } from '#readings/number-text';
import { hexText } from '#readings/olt-id';

/** Returns whether a value is missing in a column with `zeroAsDash`: the instrument stores 0 or a special number. */
export const isNotDetermined = (value: unknown) => value === 0 || value === LINK_LOSS_SENTINEL;

/** Writes a number with its decimals. A value that isn't a number is shown as it is. */
export const measuredText = (value: unknown, decimals: number, locale: string): string =>
  Number.isFinite(Number(value)) ? numberText(value, decimals, locale) : String(value);

/** The values are in metres when the name of the column ends in "M", otherwise in kilometres. */
const kilometres = (value: unknown, field: string) => (field.endsWith('M') ? Number(value) / 1000 : Number(value));

/** Returns a length in the project's unit. */
export const shownLength = (value: unknown, field: string, unit: DistanceUnit): number =>
  convertDistanceFromKm(kilometres(value, field), unit);

export const shownLengthText = (value: unknown, field: string, unit: DistanceUnit, locale: string): string =>
  lengthText(kilometres(value, field), unit, locale);

export const bytesText = (value: unknown) => (Array.isArray(value) ? hexText(value) : String(value));

/** Writes every direction from left to right: "B<A" becomes "A>B". */
export const directionText = (value: unknown, test: string): string =>
  isLossProfile(test) && value === 'BiDi' ? 'A<>B' : normalizeDirection(String(value));
