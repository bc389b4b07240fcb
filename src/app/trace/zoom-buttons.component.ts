import { Component, input } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import type { ChartState } from './chart-state.ts';
import { ZoomIconComponent } from './zoom-icon.component.ts';

/** The zoom commands of a chart. */
@Component({
  selector: 'app-zoom-buttons',
  imports: [MatTooltip, ZoomIconComponent],
  template: `
    @let zoom = chart();
    <button
      type="button"
      i18n-matTooltip
      matTooltip="Zoom: draw a rectangle or turn the wheel"
      i18n-aria-label
      aria-label="Zoom"
      [attr.aria-pressed]="zoom.zoomMode() === 'zoom'"
      [disabled]="zoom.zoomMode() === 'auto'"
      (click)="zoom.toggleZoomMode()"
    >
      <app-zoom-icon type="IN" />
    </button>
    <button
      type="button"
      i18n-matTooltip
      matTooltip="Undo zoom"
      i18n-aria-label
      aria-label="Undo zoom"
      [disabled]="!zoom.canUndoZoom()"
      (click)="zoom.undoZoom()"
    >
      <app-zoom-icon type="OUT" />
    </button>
    <button
      type="button"
      i18n-matTooltip
      matTooltip="Reset zoom"
      i18n-aria-label
      aria-label="Reset zoom"
      [disabled]="!zoom.canResetZoom()"
      (click)="zoom.resetZoom()"
    >
      <app-zoom-icon type="CANCEL" />
    </button>
    @if (zoom.endOfFiberKm() || zoom.zoomMode() === 'auto') {
      <button
        type="button"
        i18n-matTooltip
        matTooltip="Auto zoom: up to the end of the fiber"
        i18n-aria-label
        aria-label="Auto zoom"
        [attr.aria-pressed]="zoom.zoomMode() === 'auto'"
        [disabled]="zoom.zoomMode() === 'zoom' || zoom.canUndoZoom()"
        (click)="zoom.toggleAutoZoom()"
      >
        <app-zoom-icon type="AUTO" />
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      margin-left: -5px;
    }
    button {
      display: grid;
      place-items: center;
      width: 26px;
      height: 26px;
      padding: 0;
      border-radius: var(--lum-radius);
      color: var(--lum-text);
    }
    button:hover:enabled {
      background: var(--lum-hover);
    }
    button[aria-pressed='true'] {
      background: var(--lum-selected);
      color: var(--lum-accent);
    }
    button:disabled {
      color: var(--lum-text-3);
    }
    button:focus-visible {
      outline: var(--lum-focus);
    }
  `,
})
export class ZoomButtonsComponent {
  readonly chart = input.required<ChartState>();
}
