import { bisectLeft, bisectRight, cumsum, range } from 'd3-array';
import type { EventGroup } from '#readings/events/event-table';

const ROW_PX = 26; // px, as --lum-row
const SPARE_PX = 12 * ROW_PX; // drawn above and below, for the next turn of the wheel

/** What has to be drawn of a long table: cells that nobody sees cost as much as the others. */
export interface GroupsInView {
  readonly places: readonly number[];
  /** Pixels that the groups left out take up. */
  readonly above: number;
  readonly below: number;
}

export function groupsInView(groups: readonly EventGroup[], top: number, height: number): GroupsInView {
  const ends = cumsum(groups, ({ lines }) => Math.max(lines.length, 2) * ROW_PX); // an icon takes two
  const first = bisectRight(ends, top - SPARE_PX);
  const end = Math.min(bisectLeft(ends, top + height + SPARE_PX) + 1, groups.length);
  const above = ends[first - 1] ?? 0;
  return { places: range(first, end), above, below: (ends.at(-1) ?? 0) - (ends[end - 1] ?? above) };
}
