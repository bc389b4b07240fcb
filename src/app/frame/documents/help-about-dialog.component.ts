import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';

/** The splash picture with the version. A click anywhere closes it. */
@Component({
  selector: 'help-about-dialog',
  template: `
    <button type="button" (click)="dialog.close()">
      <img src="assets/images/Lumatrace_Splash.png" alt="Lumatrace" width="600" height="400" />
      <span i18n>Version {{ data.version }}</span>
    </button>
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
    }
    button {
      position: relative;
      display: block;
      padding: 0;
    }
    img {
      display: block;
      object-fit: contain;
    }
    span {
      position: absolute;
      right: 60px;
      bottom: 70px;
      color: #fff;
      font: 300 1.25rem var(--lum-font);
      text-shadow: 0 1px 3px #0008;
      pointer-events: none;
    }
  `,
})
export class HelpAboutDialogComponent {
  protected readonly data = inject<{ version: string }>(MAT_DIALOG_DATA);
  protected readonly dialog = inject(MatDialogRef);
}
