import { Component, input } from '@angular/core';
import { MatProgressSpinner } from '@angular/material/progress-spinner';

/** Covers the whole window while something runs that nothing may interrupt. */
@Component({
  selector: 'app-loader-backdrop',
  imports: [MatProgressSpinner],
  template: `
    @if (visible()) {
      <div role="status">
        <mat-progress-spinner mode="indeterminate" diameter="40" strokeWidth="4" />
        <span i18n>Loading...</span>
      </div>
    }
  `,
  styles: `
    div {
      position: fixed;
      inset: 0;
      z-index: 2000; /* above dialogs */
      display: grid;
      place-content: center;
      justify-items: center;
      gap: var(--lum-3);
      background: var(--lum-scrim);
    }
    span {
      padding: 2px 10px;
      border-radius: var(--lum-radius);
      background: var(--lum-band);
      color: var(--lum-on-band);
    }
    mat-progress-spinner,
    span {
      animation: appear 0.1s 0.3s backwards;
    }
    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class LoaderBackdropComponent {
  readonly visible = input(false);
}
