import { DestroyRef, ElementRef, inject, signal } from '@angular/core';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** The size of the component's own element: undefined until it is first visible, and unchanged while it is hidden. */
export function elementSize() {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const size = signal<Size | undefined>(undefined);
  const observer = new ResizeObserver(([entry]) => {
    const { width, height } = entry!.contentRect;
    if (width && height) size.set({ width: Math.floor(width), height: Math.floor(height) });
  });
  observer.observe(element);
  inject(DestroyRef).onDestroy(() => observer.disconnect());
  return size.asReadonly();
}
