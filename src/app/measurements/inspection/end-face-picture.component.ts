import { Component, computed, input } from '@angular/core';
import type { EndFacePicture, StoredPicture } from '#readings/measurements/inspection-view';

/** Returns an address that an `img` can show. */
export const addressOf = ({ mediaType, dataBase64 }: StoredPicture) => `data:${mediaType};base64,${dataBase64}`;

/** Shows a picture from the microscope, in its full size if there is room, with the drawing of the zones over it. */
@Component({
  selector: 'app-end-face-picture',
  template: `
    <h3>{{ heading() }}</h3>
    @if (address(); as shown) {
      <figure>
        <img [src]="shown" alt="Fiber Image" i18n-alt />
        @if (overlay(); as overlay) {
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
  readonly picture = input<EndFacePicture>();

  protected readonly address = computed(() => {
    const picture = this.picture();
    return picture && addressOf(picture);
  });
  protected readonly overlay = computed(() => {
    const overlay = this.picture()?.overlay;
    return overlay && addressOf(overlay);
  });
}
