import { xOf, type Plot } from './plot.ts';
import { markerKeys, type MarkerKey, type Markers } from '#readings/trace/trace';

export interface MarkerHead {
  readonly key: MarkerKey;
  readonly x: number; // px
  /** Middle of the head. Near an edge of the plot, the head is moved inwards, so that none of it is cut off. */
  readonly headX: number;
  /** Heads that would cover each other are in different rows. Row 0 is next to the edge of the plot. */
  readonly row: number;
}

const HEAD_WIDTH_PX = 17;

/** Places the heads of the markers that are inside the window. */
export function markerHeads(markers: Markers, plot: Plot, abcEnabled: boolean): MarkerHead[] {
  const heads: MarkerHead[] = [];
  for (const key of markerKeys) {
    const km = markers[key];
    if (km < plot.left || km > plot.right || (!abcEnabled && key !== 'A' && key !== 'B')) continue;
    const x = xOf(plot, km);
    const headX = Math.min(Math.max(x, HEAD_WIDTH_PX / 2), plot.width - HEAD_WIDTH_PX / 2);
    const neighbours = heads.filter((head) => Math.abs(head.headX - headX) < HEAD_WIDTH_PX);
    const takenRows = new Set(neighbours.map(({ row }) => row));
    let row = 0;
    while (takenRows.has(row)) row++;
    heads.push({ key, x, headX, row });
  }
  return heads;
}
