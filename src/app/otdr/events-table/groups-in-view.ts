import { bisectLeft, bisectRight, cumsum, range } from 'd3-array';
import type { EventGroup } from '#readings/events/event-table';

const ROW_PX = 26; // the same as --lum-row
const SPARE_PX = 12 * ROW_PX; // drawn above and below the visible part, for the next turn of the wheel

/** The part of a long table that has to be drawn. Drawing the cells that are out of view would take too long. */
export interface GroupsInView {
  /** Indexes of the groups to draw. */
  readonly indexes: readonly number[];
  /** Height of the groups above that are left out, in pixels. */
  readonly above: number;
  /** Height of the groups below that are left out, in pixels. */
  readonly below: number;
}

export function groupsInView(groups: readonly EventGroup[], top: number, height: number): GroupsInView {
  const ends = cumsum(groups, ({ lines }) => Math.max(lines.length, 2) * ROW_PX); // the icon needs two rows
  const first = bisectRight(ends, top - SPARE_PX);
  const end = Math.min(bisectLeft(ends, top + height + SPARE_PX) + 1, groups.length);
  const above = ends[first - 1] ?? 0;
  return { indexes: range(first, end), above, below: (ends.at(-1) ?? 0) - (ends[end - 1] ?? above) };
}
