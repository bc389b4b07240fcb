import type { EventGroup } from '#readings/events/event-table';
import { groupsInView } from './groups-in-view.ts';
import { valueText } from './value-text.ts';

it('writes the shortest text and knows what it lacks', () => {
  expect(valueText(0.1, 'loss')).toEqual({ text: '0.1', lacks: '00' });
  expect(valueText(-45.255, 'reflectance')).toEqual({ text: '-45.26', lacks: '0' });
  expect(valueText(-0.0001, 'loss')).toEqual({ text: '0', lacks: '.000' });
});

it('draws the part of a long table that is in view, and keeps the place of the rest', () => {
  const groups = Array.from({ length: 300 }, () => ({ lines: [{}, {}] }) as unknown as EventGroup); // 52 px each
  const drawn = (top: number) => {
    const { places, above, below } = groupsInView(groups, top, 520);
    return [places[0], places.length, above + 52 * places.length + below];
  };
  expect(drawn(0)).toEqual([0, 16, 15600]);
  expect(drawn(5200)).toEqual([94, 22, 15600]);
  expect(drawn(15600 - 520)).toEqual([284, 16, 15600]);
  expect(drawn(99999)).toEqual([undefined, 0, 15600]); // a shorter table follows: the browser scrolls back
  expect(groupsInView([], 0, 520)).toEqual({ places: [], above: 0, below: 0 });
});
