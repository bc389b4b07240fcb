import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import { highlight } from './highlight.ts';

/** Marks what was searched for: `<span [innerHTML]="name | highlight: search"></span>`. */
@Pipe({ name: 'highlight' })
export class HighlightPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(value: string | undefined, search: string | undefined): SafeHtml {
    return this.sanitizer.bypassSecurityTrustHtml(highlight(value ?? '', search ?? ''));
  }
}
