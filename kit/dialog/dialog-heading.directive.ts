import { CdkDrag, CdkDragHandle } from '@angular/cdk/drag-drop';
import { Directive, inject } from '@angular/core';
import { MatDialogTitle } from '@angular/material/dialog';

/** The heading of a dialog. The user can drag the dialog by it: `<h2 kitDialogHeading i18n>Label list</h2>` */
@Directive({
  selector: '[kitDialogHeading]',
  hostDirectives: [MatDialogTitle, CdkDrag, CdkDragHandle],
  host: { '[style.cursor]': `'move'` },
})
export class DialogHeadingDirective {
  constructor() {
    inject(CdkDrag).rootElementSelector = '.cdk-overlay-pane';
  }
}
