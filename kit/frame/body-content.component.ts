import { Component, computed, effect, ElementRef, inject, input, linkedSignal, output } from '@angular/core';

export type BodyLocation = 'top' | 'left' | 'center' | 'right' | 'bottom';

/** One region of a page. A region at the side can have a divider towards the centre, which resizes it. */
@Component({
  selector: 'orvenna-app-body-content',
  template: `
    <div class="app-body-content-container"><ng-content /></div>
    @if (hasOuter()) {
      <div
        class="app-body-content-divider"
        (pointerdown)="resizeStart($event)"
        (pointermove)="resizeMove($event)"
        (pointerup)="resizeEnd($event)"
        (pointercancel)="resizeEnd($event)"
        (dblclick)="resetSize($event)"
      >
        <div class="app-body-content-divider-handle"></div>
      </div>
    }
  `,
  host: {
    '[class.vertical]': '!horizontal()',
    '[class.horizontal]': 'horizontal()',
    '[class.app-body-content-outer]': 'hasOuter()',
    '[class.resizable]': 'hasOuter() && resizable()',
    '[class.divider]': 'hasOuter() && (divider() || (resizable() && divider() !== false))',
    '[class.reversed]': `location() === 'right' || location() === 'bottom'`,
    '[style.width.px]': 'horizontal() ? undefined : effectiveSize()',
    '[style.height.px]': 'horizontal() ? effectiveSize() : undefined',
  },
  styleUrl: './body-content.component.scss',
})
export class OrvennaAppBodyContentComponent {
  readonly location = input<BodyLocation>('center');
  readonly divider = input<boolean>();
  readonly resizable = input<boolean>();
  /** In pixels: the width of a left, right or centre region, the height of a top or bottom one. */
  readonly size = input<number>();
  readonly sizeChange = output<number | undefined>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private drag?: { target: Element; offset: number };

  /** A size in pixels that the user has set with the divider, the given `size`, or the natural size of the content. */
  private readonly chosenSize = linkedSignal<{ size?: number; resizable: boolean }, number | 'given' | 'natural'>({
    source: () => ({ size: this.size(), resizable: !!this.resizable() }),
    computation: (now, last) => {
      if (!now.resizable && last?.source.resizable !== false) return 'natural';
      if (now.size !== undefined && now.size !== last?.source.size) return 'given';
      return last?.value ?? 'natural';
    },
  });

  protected readonly horizontal = computed(() => this.location() === 'top' || this.location() === 'bottom');
  protected readonly hasOuter = computed(() => this.location() !== 'center' && !!(this.divider() || this.resizable()));
  protected readonly effectiveSize = computed(() => {
    const size = this.chosenSize();
    if (size === 'natural') return undefined;
    return size === 'given' ? this.size() : size;
  });

  constructor() {
    effect(() => this.sizeChange.emit(this.effectiveSize()));
  }

  protected resizeStart(event: PointerEvent) {
    if (!this.resizable() || !(event.target instanceof Element)) return;
    event.preventDefault();
    event.target.setPointerCapture(event.pointerId);
    this.drag = { target: event.target, offset: this.currentSize() - this.distance(event) };
  }

  protected resizeMove(event: PointerEvent) {
    if (!this.drag) return;
    event.preventDefault();
    if (!this.resizable()) return;
    const divider = this.element.querySelector('.app-body-content-divider')?.getBoundingClientRect();
    const minSize = (this.horizontal() ? divider?.height : divider?.width) ?? 0;
    this.chosenSize.set(Math.round(Math.max(this.distance(event) + this.drag.offset, minSize)));
  }

  /** Keeps the size that the region really has: the layout may not allow the dragged one. */
  protected resizeEnd(event: PointerEvent) {
    if (!this.drag) return;
    event.preventDefault();
    this.drag.target.releasePointerCapture(event.pointerId);
    this.drag = undefined;
    if (this.resizable()) this.chosenSize.set(this.currentSize());
  }

  protected resetSize(event: Event) {
    if (!this.resizable()) return;
    event.preventDefault();
    this.chosenSize.set('natural');
  }

  private currentSize() {
    const { width, height } = this.element.getBoundingClientRect();
    return this.horizontal() ? height : width;
  }

  /** Returns the distance from the outer edge of the region to the pointer. */
  private distance({ clientX, clientY }: PointerEvent) {
    const { left, right, top, bottom } = this.element.getBoundingClientRect();
    const distances = { left: clientX - left, top: clientY - top, bottom: bottom - clientY, right: right - clientX };
    const location = this.location();
    return distances[location === 'center' ? 'right' : location];
  }
}
