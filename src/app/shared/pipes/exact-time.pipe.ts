import { inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';
import { exactTimeText } from '#kit/dates/time-text';

/** Writes the time of a measurement in the user's language, with seconds. */
@Pipe({ name: 'exactTime' })
export class ExactTimePipe implements PipeTransform {
  private readonly locale = inject(LOCALE_ID);

  transform(time: string | undefined): string {
    return exactTimeText(time, this.locale);
  }
}
