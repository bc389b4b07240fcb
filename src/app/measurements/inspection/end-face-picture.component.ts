import { Component, input } from '@angular/core';
import type { Picture } from '#readings/measurements/end-face-view';

/** What the microscope saw, in its own size where there is room, with the drawing of the zones over it. */
@Component({
  selector: 'app-end-face-picture',
  template: `
    <h3>{{ heading() }}</h3>
    @if (picture(); as shown) {
      <figure>
        <img [src]="shown.address" alt="Fiber Image" i18n-alt />
        @if (shown.overlay; as overlay) {
          <img class="overlay" [src]="overlay" alt="Overlay Image" i18n-alt />
        }
      </figure>
    }
  `,
  styles: `
    :host {
      min-width: 0;
    }
    h3 {
      margin: 0 0 var(--lum-1);
      font: var(--lum-small);
      color: var(--lum-text-2);
    }
    figure {
      position: relative;
      width: fit-content;
      margin: 0;
    }
    img {
      display: block;
      max-width: 100%;
    }
    .overlay {
      position: absolute;
      top: 0;
      width: 100%;
    }
  `,
})
export class EndFacePictureComponent {
  readonly heading = input.required<string>();
  readonly picture = input<Picture>();
}
