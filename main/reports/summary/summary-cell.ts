import { formatLength, formatNumber, LINK_LOSS_SENTINEL, type DistanceUnit, type ResultsGridRow } from '#cdm';
import type { ShownColumn } from '#bridge/reports';
import { hexText } from '#readings/olt-id';

/** What a summary writes of a row in a column; test types share names of fields, so a column fills rows of its own. */
export function summaryCell(
  row: ResultsGridRow,
  { field, testType, zeroAsDash }: ShownColumn,
  unit: DistanceUnit,
): string {
  const value = testType && testType !== row.TestId ? undefined : row[field];
  if (value === undefined || value === null) return '';
  if (typeof value === 'number') {
    if (zeroAsDash && (value === 0 || value === LINK_LOSS_SENTINEL)) return '';
    if (field.endsWith('M')) return formatLength(value, unit); // metres
    return Number.isInteger(value) ? String(value) : formatNumber(value);
  }
  if (!Array.isArray(value)) return String(value);
  return value.every((entry) => typeof entry === 'number') ? hexText(value) : value.join(';');
}
