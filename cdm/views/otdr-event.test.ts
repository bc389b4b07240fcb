import assert from 'node:assert/strict';
import { test } from 'node:test';
import { eventsBetweenBoundariesIn, normalizeEvent } from './otdr-event.ts';

test('an event reads the same under old and new names', () => {
  const old = normalizeEvent({
    EventType: 'Splice',
    eventType: 'Link',
    loss: -99999,
    Spliceloss: 0.12,
    bEvtUtilisateur: 1,
  });
  assert.deepEqual([old.type, old.lossDb, old.isManual], ['SPLICE', -99999, true]);
  assert.equal(normalizeEvent({ lossdB: 0.1, loss: -99999 }).lossDb, 0.1);
  assert.equal(normalizeEvent({ isManualEvent: false, bEvtUtilisateur: 1 }).isManual, false);
  assert.equal(normalizeEvent(undefined).type, '');
});

for (const [types, inside, withBoundaries] of [
  ['a START b c END d', 'b c', 'START b c END'],
  ['a b c d', 'b c', 'a b c d'],
  ['a b', '', 'a b'],
  ['END a START', '', ''],
  ['START END', '', 'START END'],
  ['', '', ''],
])
  test(`events between the boundaries of "${types}"`, () => {
    const events = types!.split(' ').flatMap((EventType) => (EventType ? { EventType } : []));
    const named = (include: boolean) => eventsBetweenBoundariesIn(events, include).map(({ EventType }) => EventType);
    assert.deepEqual([named(false).join(' '), named(true).join(' ')], [inside, withBoundaries]);
  });
