import { Component, computed, input } from '@angular/core';
import { attributesOf, type Picture } from '#charts/picture';

/** Shows a picture in its own size. For places that can be clicked, put buttons inside: they lie above the picture. */
@Component({
  selector: 'app-picture',
  template: `
    <svg [attr.width]="picture().width" [attr.height]="picture().height" role="img" [attr.aria-label]="label()">
      @for (piece of pieces(); track $index) {
        @let attributes = piece.attributes;
        @if (piece.text === undefined) {
          <path
            [attr.d]="attributes['d']"
            [attr.fill]="attributes['fill']"
            [attr.stroke]="attributes['stroke']"
            [attr.stroke-width]="attributes['stroke-width']"
            [attr.stroke-dasharray]="attributes['stroke-dasharray']"
            [attr.stroke-opacity]="attributes['stroke-opacity']"
            [attr.transform]="attributes['transform']"
          >
            @if (piece.title) {
              <title>{{ piece.title }}</title>
            }
          </path>
        } @else {
          <text
            [attr.x]="attributes['x']"
            [attr.y]="attributes['y']"
            [attr.fill]="attributes['fill']"
            [attr.font-size]="attributes['font-size']"
            [attr.font-weight]="attributes['font-weight']"
            [attr.text-anchor]="attributes['text-anchor']"
            [attr.transform]="attributes['transform']"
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
  /** Describes the picture for screen readers. */
  readonly label = input<string>();

  protected readonly pieces = computed(() =>
    this.picture().pieces.map((piece) => ({
      text: 'text' in piece ? piece.text : undefined,
      title: 'path' in piece ? piece.title : undefined,
      attributes: attributesOf(piece, (token) => `var(--lum-${token})`),
    })),
  );
}
