import { convertDistanceFromKm, isLossProfile, LINK_LOSS_SENTINEL, type DistanceUnit } from '#cdm';
import { normalizeDirection } from '#readings/trace/trace-label';
import { lengthText, numberText } from '#readings/number-text';
import { hexText } from '#readings/olt-id';

/** The instrument found no value: an exact 0 where the column says so, or the mark for it. */
export const isNotDetermined = (value: unknown) => value === 0 || value === LINK_LOSS_SENTINEL;

/** A text that is no number is shown as it stands. */
export const measuredText = (value: unknown, decimals: number, locale: string): string =>
  Number.isFinite(Number(value)) ? numberText(value, decimals, locale) : String(value);

/** Columns whose name ends in "M" hold metres, all others kilometres. */
const kilometres = (value: unknown, field: string) => (field.endsWith('M') ? Number(value) / 1000 : Number(value));

/** In the project's unit. */
export const shownLength = (value: unknown, field: string, unit: DistanceUnit): number =>
  convertDistanceFromKm(kilometres(value, field), unit);

export const shownLengthText = (value: unknown, field: string, unit: DistanceUnit, locale: string): string =>
  lengthText(kilometres(value, field), unit, locale);

export const bytesText = (value: unknown) => (Array.isArray(value) ? hexText(value) : String(value));

/** Every direction reads from left to right: "B<A" becomes "A>B". */
export const directionText = (value: unknown, test: string): string =>
  isLossProfile(test) && value === 'BiDi' ? 'A<>B' : normalizeDirection(String(value));
