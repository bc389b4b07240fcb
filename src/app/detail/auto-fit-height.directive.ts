import { Directive, input } from '@angular/core';

/** A block that takes the room that its column leaves, and scrolls inside. */
@Directive({
  selector: '[appAutoFitHeight]',
  host: {
    style: 'flex: 1 1 0; overflow: hidden auto; overscroll-behavior: contain',
    '[style.min-height.px]': 'minFitHeight()',
    '[style.margin-bottom.px]': 'fitMargin()',
  },
})
export class AutoFitHeightDirective {
  /** Left free below the block, in pixels. */
  readonly fitMargin = input(24);
  /** With less room the pane around scrolls. */
  readonly minFitHeight = input(120);
}
