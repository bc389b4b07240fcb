import { Pipe, type PipeTransform } from '@angular/core';

/** Returns the whole word in upper case. */
@Pipe({ name: 'titleCaseWord' })
export class TitleCaseWordPipe implements PipeTransform {
  transform(value: string | undefined): string {
    return (value ?? '').toUpperCase();
  }
}
