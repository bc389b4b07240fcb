import { Pipe, type PipeTransform } from '@angular/core';
import { formatDistance } from '#cdm';
import { userDecimals } from '../user-decimals.ts';

/** A length in the unit shown, without its name. It comes in kilometres unless `inputUnit` is "m". */
@Pipe({ name: 'distanceConvertion' })
export class DistanceConvertionPipe implements PipeTransform {
  private readonly decimals = userDecimals();

  transform(length: number | string | null | undefined, units?: string, inputUnit = 'km'): string {
    const isInMetres = inputUnit === 'm' && length !== undefined && length !== null;
    return this.decimals(formatDistance(isInMetres ? Number(length) / 1000 : length, units));
  }
}
