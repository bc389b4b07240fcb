import { inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';

const parts: Intl.DateTimeFormatOptions = {
  ...{ year: 'numeric', month: 'numeric', day: 'numeric' },
  ...{ hour: 'numeric', minute: '2-digit', second: '2-digit' },
};

/**
 * When something was measured, as the user's language writes it, in the computer's time zone. A text that is no date is
 * shown as it stands.
 */
@Pipe({ name: 'exactTime' })
export class ExactTimePipe implements PipeTransform {
  private readonly format = new Intl.DateTimeFormat(inject(LOCALE_ID), parts);

  transform(time: string | undefined): string {
    if (!time || Number.isNaN(Date.parse(time))) return time ?? '';
    return this.format.format(new Date(time));
  }
}
