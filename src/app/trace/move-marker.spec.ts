import { markerKeys, type MarkerKey, type Markers } from '#readings/trace/trace';
import { adjacentSample, moveAllMarkers, moveMarker } from './move-marker.ts';

const markers: Markers = { a: 1, A: 2, c: 5, B: 8, b: 9 };
const limits = (locked = '', abcEnabled = true) => ({
  window: { left: 0, right: 10 }, // neighbours keep 0.001 km between them
  locked: new Set([...locked] as MarkerKey[]),
  abcEnabled,
});
const positions = (moved: Markers) => markerKeys.map((key) => Number(moved[key].toFixed(6))).join(' ');

describe('one marker', () => {
  for (const [what, key, to, locked, moved] of [
    ['moves freely', 'A', 3, '', '1 3 5 8 9'],
    ['pushes its neighbours along', 'A', 8.5, '', '1 8.5 8.501 8.502 9'],
    ['stops at a locked one further on', 'A', 9.5, 'b', '1 8.997 8.998 8.999 9'],
    ['stops at a locked neighbour', 'B', 1.5, 'c', '1 2 5 5.001 9'],
    ['stops where a push would leave the window', 'B', 10, '', '1 2 5 8.999 9'],
    ['stays when it is locked', 'A', 3, 'A', '1 2 5 8 9'],
    ['c pushes A, even past a', 'c', 0.5, '', '1 0.499 0.5 8 9'],
    ['c stops at a locked A', 'c', 1, 'A', '1 2 2.001 8 9'],
  ] as const)
    it(what, () => expect(positions(moveMarker(markers, key, to, limits(locked)))).toBe(moved));

  it('ignores a, b and c while they are off', () =>
    expect(positions(moveMarker(markers, 'A', 9.5, limits('', false)))).toBe('1 9.5 5 9.501 9'));
});

describe('all markers', () => {
  for (const [what, by, locked, moved] of [
    ['move together', 0.5, '', '1.5 2.5 5.5 8.5 9.5'],
    ['gather at the edge of the window', 1.5, '', '2.5 3.5 6.5 9.5 10'],
    ['stay when one would pass a locked one', 1, 'A', '1 2 5 8 9'],
    ['leave locked ones behind', -0.5, 'A', '0.5 2 4.5 7.5 8.5'],
    ['stay when c would reach a locked B', 3, 'aABb', '1 2 5 8 9'],
  ] as const)
    it(what, () => expect(positions(moveAllMarkers(markers, by, limits(locked)))).toBe(moved));
});

it('steps from the nearest sample, and stays on the last', () => {
  const km = Float64Array.of(0, 1, 2, 3);
  expect(adjacentSample(km, 1.1, -1)).toBe(0);
  expect(adjacentSample(km, 3, 1)).toBe(3);
  expect(adjacentSample(new Float64Array(), 5, 1)).toBe(5);
});
