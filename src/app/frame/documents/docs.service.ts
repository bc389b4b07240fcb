import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';

/** A document of `assets/docs`, by its file name without the ending. */
export interface DocsDescriptor {
  doc: string;
  section?: string;
}

/** Opens documents in windows of their own, one for each, to be read beside the work. */
@Service()
export class DocsService {
  private readonly router = inject(Router);
  private readonly windows = new Map<string, Window | null>();

  open({ doc, section }: DocsDescriptor) {
    const address = this.router.createUrlTree(['/docs'], { queryParams: { doc, section } }).toString();
    this.windows.get(doc)?.close();
    this.windows.set(doc, window.open(address, '_blank', 'popup,width=820,height=760'));
  }
}
