import { Pipe, type PipeTransform } from '@angular/core';

/** Bytes as "00 0A FF". */
@Pipe({ name: 'convertToHex' })
export class ConvertToHexPipe implements PipeTransform {
  transform(values: readonly number[] | undefined): string {
    return (values ?? []).map((value) => value.toString(16).toUpperCase().padStart(2, '0')).join(' ');
  }
}
