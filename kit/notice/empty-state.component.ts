import { Component, input } from '@angular/core';

/** Fills an empty area. The heading says what belongs here, the content offers the next step. */
@Component({
  selector: 'kit-empty-state',
  template: `
    <svg viewBox="0 0 84 50" aria-hidden="true"><path d="M2 48V2l5 15 30 8 3-18 3 21 25 7 3-21 5 34h6" /></svg>
    <h2>{{ heading() }}</h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--lum-3);
      height: 100%;
      container-type: size;
      padding: var(--lum-3);
      box-sizing: border-box;
      text-align: center;
      color: var(--lum-text-2);
    }
    svg {
      width: 84px;
      fill: none;
      stroke: var(--lum-line-strong);
      stroke-width: 2;
      stroke-linejoin: round;
    }
    @container (height < 180px) {
      svg {
        display: none;
      }
    }
    h2 {
      margin: 0;
      font: var(--lum-display);
      color: var(--lum-text);
    }
  `,
})
export class EmptyStateComponent {
  readonly heading = input.required<string>();
}
