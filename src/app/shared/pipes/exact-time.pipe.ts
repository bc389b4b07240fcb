import { formatDate } from '@angular/common';
import { inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';

/** When something was measured, in the computer's time zone. A text that is no date is shown as it stands. */
@Pipe({ name: 'exactTime' })
export class ExactTimePipe implements PipeTransform {
  private readonly locale = inject(LOCALE_ID);

  transform(time: string | undefined): string {
    if (!time || Number.isNaN(Date.parse(time))) return time ?? '';
    return formatDate(time, 'M/d/yyyy, h:mm:ss a', this.locale);
  }
}
