import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';

/** Highlights the searched text: `<span [innerHTML]="name | highlight: search"></span>`. */
@Pipe({ name: 'highlight' })
export class HighlightPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(value: string | undefined, search: string | undefined): SafeHtml {
    return this.sanitizer.bypassSecurityTrustHtml(highlight(value ?? '', search ?? ''));
  }
}

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };
const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (character) => escapes[character] ?? character);

/** Returns the text as markup, with each occurrence of `search` in a `mark`. Markup in the text itself is escaped. */
export function highlight(value: string, search: string): string {
  if (!search) return escapeMarkup(value);
  const matches = new RegExp(search.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'), 'gi');
  let marked = '';
  let end = 0;
  for (const { 0: match, index } of value.matchAll(matches)) {
    marked += `${escapeMarkup(value.slice(end, index))}<mark>${escapeMarkup(match)}</mark>`;
    end = index + match.length;
  }
  return marked + escapeMarkup(value.slice(end));
}
