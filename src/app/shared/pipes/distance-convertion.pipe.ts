import { inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';
import { lengthText } from '#readings/number-text';

/** Writes a length in the given unit, without its name. The value is in kilometres unless `inputUnit` is "m". */
@Pipe({ name: 'distanceConvertion' })
export class DistanceConvertionPipe implements PipeTransform {
  private readonly locale = inject(LOCALE_ID);

  transform(length: number | string | null | undefined, units?: string, inputUnit = 'km'): string {
    const isInMetres = inputUnit === 'm' && length !== undefined && length !== null;
    return lengthText(isInMetres ? Number(length) / 1000 : length, units, this.locale);
  }
}
