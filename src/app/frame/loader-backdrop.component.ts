import { Component, effect, ElementRef, input, viewChild } from '@angular/core';
import { MatProgressSpinner } from '@angular/material/progress-spinner';

/** Covers the whole window and its dialogs during work that must not be interrupted. No click or key gets through. */
@Component({
  selector: 'app-loader-backdrop',
  imports: [MatProgressSpinner],
  template: `
    <dialog #cover closedby="none" (cancel)="$event.preventDefault()">
      @if (visible()) {
        <div role="status">
          <mat-progress-spinner mode="indeterminate" diameter="40" strokeWidth="4" />
          <span i18n>Loading...</span>
        </div>
      }
    </dialog>
  `,
  styles: `
    dialog {
      padding: 0;
      border: 0;
      outline: 0;
      background: none;
    }
    dialog::backdrop {
      background: var(--lum-scrim);
    }
    div {
      display: grid;
      justify-items: center;
      gap: var(--lum-3);
      animation: appear 0.1s 0.3s backwards;
    }
    span {
      padding: 2px 10px;
      border-radius: var(--lum-radius);
      background: var(--lum-band);
      color: var(--lum-on-band);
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
  private readonly cover = viewChild.required<ElementRef<HTMLDialogElement>>('cover');

  constructor() {
    effect(() => {
      const { nativeElement: cover } = this.cover();
      if (this.visible()) cover.showModal();
      else cover.close();
    });
  }
}
