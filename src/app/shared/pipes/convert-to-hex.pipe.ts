import { Pipe, type PipeTransform } from '@angular/core';
import { hexText } from '#readings/olt-id';

/** Writes bytes as "00 0A FF". */
@Pipe({ name: 'convertToHex' })
export class ConvertToHexPipe implements PipeTransform {
  transform(values: readonly number[] | undefined): string {
    return hexText(values ?? []);
  }
}
