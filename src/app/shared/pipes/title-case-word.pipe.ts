import { Pipe, type PipeTransform } from '@angular/core';

/** The whole word in upper case. */
@Pipe({ name: 'titleCaseWord' })
export class TitleCaseWordPipe implements PipeTransform {
  transform(value: string | undefined): string {
    return (value ?? '').toUpperCase();
  }
}
