import type { EventGroup } from '#readings/events/event-table';
import { groupsInView } from './groups-in-view.ts';

it('draws the part of a long table that is in view, and keeps the place of the rest', () => {
  const groups = Array.from({ length: 300 }, () => ({ lines: [{}, {}] }) as unknown as EventGroup); // 52 px each
  const drawn = (top: number) => {
    const { indexes, above, below } = groupsInView(groups, top, 520);
    return [indexes[0], indexes.length, above + 52 * indexes.length + below];
  };
  expect(drawn(0)).toEqual([0, 16, 15600]);
  expect(drawn(5200)).toEqual([94, 22, 15600]);
  expect(drawn(15600 - 520)).toEqual([284, 16, 15600]);
  expect(drawn(99999)).toEqual([undefined, 0, 15600]); // scrolled beyond the end, as when the table got shorter
  expect(groupsInView([], 0, 520)).toEqual({ indexes: [], above: 0, below: 0 });
});
