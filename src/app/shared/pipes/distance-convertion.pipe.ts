import { inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';
import { lengthText } from '#readings/number-text';

/** A length in the unit shown, without its name. It comes in kilometres unless `inputUnit` is "m". */
@Pipe({ name: 'distanceConvertion' })
export class DistanceConvertionPipe implements PipeTransform {
  private readonly locale = inject(LOCALE_ID);

  transform(length: number | string | null | undefined, units?: string, inputUnit = 'km'): string {
    const isInMetres = inputUnit === 'm' && length !== undefined && length !== null;
    return lengthText(isInMetres ? Number(length) / 1000 : length, units, this.locale);
  }
}
