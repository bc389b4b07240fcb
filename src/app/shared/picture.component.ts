import { Component, computed, input } from '@angular/core';
import { attributesOf, type Picture } from '#charts/picture';

/** Shows a picture in its own size; what can be clicked in it lies over it as buttons. */
@Component({
  selector: 'app-picture',
  template: `
    <svg [attr.width]="picture().width" [attr.height]="picture().height" role="img" [attr.aria-label]="label()">
      @for (piece of pieces(); track $index) {
        @let look = piece.look;
        @if (piece.text === undefined) {
          <path
            [attr.d]="look['d']"
            [attr.fill]="look['fill']"
            [attr.stroke]="look['stroke']"
            [attr.stroke-width]="look['stroke-width']"
            [attr.stroke-dasharray]="look['stroke-dasharray']"
            [attr.stroke-opacity]="look['stroke-opacity']"
            [attr.transform]="look['transform']"
          >
            @if (piece.title) {
              <title>{{ piece.title }}</title>
            }
          </path>
        } @else {
          <text
            [attr.x]="look['x']"
            [attr.y]="look['y']"
            [attr.fill]="look['fill']"
            [attr.font-size]="look['font-size']"
            [attr.font-weight]="look['font-weight']"
            [attr.text-anchor]="look['text-anchor']"
            [attr.transform]="look['transform']"
          >
            {{ piece.text }}
          </text>
        }
      }
    </svg>
    <ng-content />
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }
    svg {
      display: block;
    }
  `,
})
export class PictureComponent {
  readonly picture = input.required<Picture>();
  /** What the picture shows, for who can't see it. */
  readonly label = input<string>();

  protected readonly pieces = computed(() =>
    this.picture().pieces.map((piece) => ({
      text: 'text' in piece ? piece.text : undefined,
      title: 'path' in piece ? piece.title : undefined,
      look: attributesOf(piece, (token) => `var(--lum-${token})`),
    })),
  );
}
