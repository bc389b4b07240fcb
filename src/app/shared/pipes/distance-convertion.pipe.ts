import { Pipe, type PipeTransform } from '@angular/core';
import { formatDistance } from '#cdm';

/** A length in the unit shown, without its name. It comes in kilometres unless `inputUnit` is "m". */
@Pipe({ name: 'distanceConvertion' })
export class DistanceConvertionPipe implements PipeTransform {
  transform(length: number | string | null | undefined, units?: string, inputUnit = 'km'): string {
    const isInMetres = inputUnit === 'm' && length !== undefined && length !== null;
    return formatDistance(isInMetres ? Number(length) / 1000 : length, units);
  }
}
