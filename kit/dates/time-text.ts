import { formatDate } from '@angular/common';

/** Short date and full time in the computer's time zone; nothing for what is no date. */
export function timeText(value: unknown, locale: string): string {
  const time = typeof value === 'string' || typeof value === 'number' ? new Date(value) : undefined;
  if (!time || !value || Number.isNaN(time.getTime())) return '';
  // the narrow blank before AM and PM can't be seen in our font
  return `${formatDate(time, 'shortDate', locale)}, ${formatDate(time, 'mediumTime', locale)}`.replace(
    '\u202f',
    '\u00a0',
  );
}
