import { markerKeys, type MarkerKey, type Markers } from '#readings/trace/trace';
import { bringIntoWindow, keepInRange, restoreOrder, moveToProposed } from './arrange-markers.ts';

const locked = (keys = '') => new Set([...keys] as MarkerKey[]);
const positions = (markers: Markers) => markerKeys.map((key) => Number(markers[key].toFixed(5))).join(' ');
const range = { left: 0, right: 10 };

it('restores the order when a, b and c come back', () => {
  // A was dragged past c, and B past b
  expect(positions(restoreOrder({ a: 1, A: 6, c: 5, B: 9.5, b: 9 }, range, locked('b')))).toBe('1 6 7.75 9.5 9.501');
  expect(positions(restoreOrder({ a: 7, A: 6, c: 6.5, B: 10, b: 9 }, range, locked()))).toBe('5.999 6 6.5 10 10');
  expect(positions(restoreOrder({ a: 0, A: 6, c: 5, B: 4, b: 10 }, range, locked()))).toBe('0 2.5 5 7.5 10');
});

it('brings markers into the window', () => {
  const window = { left: 2, right: 6 };
  expect(positions(bringIntoWindow({ a: 0, A: 1, c: 2.5, B: 3, b: 9 }, window))).toBe('2 2.96 2.5 3 6');
  expect(positions(bringIntoWindow({ a: 0, A: 0.5, c: 1, B: 7, b: 9 }, window))).toBe('2 3 4 5 6');
});

it('moves markers to the events of a trace, but never past locked ones', () => {
  const now = { a: 0, A: 3, c: 2, B: 8, b: 10 };
  expect(positions(moveToProposed(now, { a: 3.2, A: 4, c: 0, B: 7, b: 9 }, locked('A')))).toBe('3 3 5 7 9');
  const around = moveToProposed(now, { a: 2.2, A: 2.5, c: 0, B: 7, b: 9 }, locked('c'));
  expect(around.a < around.A && around.A < around.c).toBe(true);
});

it('keeps markers on a result that an edit has made shorter', () => {
  expect(positions(keepInRange({ a: -1, A: 1, c: 5, B: 11, b: 12 }, range))).toBe('0 1 5 10 10');
});
