import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';

/** Names a document in `assets/docs` by its file name without the ending. */
export interface DocsDescriptor {
  doc: string;
  section?: string;
}

/** Opens each document in a window of its own, so that users can read it beside their work. */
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
