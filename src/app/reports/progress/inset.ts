/**
 * Returns the style `inset` that puts a box into the window. The box is fixed to the nearest edges, so that it stays in
 * view when it grows or the window shrinks.
 */
export function inset({ x, y, width, height }: DOMRect, windowWidth: number, windowHeight: number): string {
  const [left, right] = alongAxis(x, width, windowWidth);
  const [top, bottom] = alongAxis(y, height, windowHeight);
  return `${top} ${right} ${bottom} ${left}`;
}

function alongAxis(wanted: number, size: number, windowSize: number): readonly [start: string, end: string] {
  const start = Math.min(Math.max(0, wanted), windowSize - size);
  const end = windowSize - size - start;
  return start < end ? [`${start}px`, 'auto'] : ['auto', `${end}px`];
}
