import { Directive, input } from '@angular/core';

/** Makes a block fill the rest of its flex column. The block scrolls when its content is higher. */
@Directive({
  selector: '[appAutoFitHeight]',
  host: {
    style: 'flex: 1 1 0; overflow: hidden auto; overscroll-behavior: contain',
    '[style.min-height.px]': 'minFitHeight()',
    '[style.margin-bottom.px]': 'fitMargin()',
  },
})
export class AutoFitHeightDirective {
  /** Margin below the block, in pixels. */
  readonly fitMargin = input(24);
  /** The block gets no lower than this, in pixels. With less room, the element around it scrolls. */
  readonly minFitHeight = input(120);
}
