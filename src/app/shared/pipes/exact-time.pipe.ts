import { inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';
import { readDate } from '#kit/dates/read-date';

/**
 * When something was measured, as the user's language writes it, in the computer's time zone. A date without a time is
 * that day everywhere; a text that is no date is shown as it stands.
 */
@Pipe({ name: 'exactTime' })
export class ExactTimePipe implements PipeTransform {
  private readonly locale = inject(LOCALE_ID);
  private readonly day = new Intl.DateTimeFormat(this.locale, { year: 'numeric', month: 'numeric', day: 'numeric' });
  private readonly clock = new Intl.DateTimeFormat(this.locale, { timeStyle: 'medium' }); // 07:50 by the 24-hour clock

  transform(time: string | undefined): string {
    if (!time || Number.isNaN(Date.parse(time))) return time ?? '';
    if (/^\d{4}-\d\d-\d\d$/.test(time)) return this.day.format(readDate(time));
    const date = new Date(time);
    return `${this.day.format(date)}, ${this.clock.format(date)}`;
  }
}
