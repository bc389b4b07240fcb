import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { DetailedEvent } from '#cdm';
import { eventReadings } from '#test/builders/event-readings';
import type { EventReading } from './read-events.ts';

const withoutUndefined = (event: object) =>
  Object.fromEntries(Object.entries(event).filter(([, value]) => value !== undefined));

for (const [what, record, expected] of [
  [
    'texts for numbers',
    { EventType: 'Splice', distance: '1.5', Spliceloss: '0.32', ReflectionLoss: 0, Totalloss: '0.9' },
    { km: 1.5, lossDb: 0.32, cumulativeDb: 0.9 },
  ],
  ['metres', { EventType: 'Splice', distanceM: 1500, sectionLengthM: 300 }, { km: 1.5, sectionKm: 0.3 }],
  ['not measured', { EventType: 'Splice', distance: 1, loss: -99999, Slope: -99999 }, { km: 1 }],
  [
    'never judged',
    { EventType: 'Splice', distance: 1, loss: 1, lossAlarmFailed: true, spliceLossThresholdPass: 'UNKNOWN' },
    { km: 1, lossDb: 1, failed: [] },
  ],
  [
    'failed',
    { EventType: 'Slope', distance: 1, loss: 1, spliceLossThresholdPass: false, Slope: -0.3, slopeAlarmFailed: true },
    { km: 1, number: '', lossDb: 1, slopeDbPerKm: 0.3, failed: ['loss', 'slope'] },
  ],
  [
    'the end of the fibre, which loses nothing',
    { EventType: 'Fiber End', distance: 9, loss: 20, Totalloss: 25, ReflectionLoss: -14.7, lossAlarmFailed: true },
    { km: 9, endsFiber: true, icon: 'FiberEnd', reflectanceDb: -14.7, failed: [] },
  ],
  ['a low value', { EventType: 'Splice', distance: 1, eventTestStatus: 'low' }, { km: 1, verdict: 'FAIL' }],
] as const)
  test(`reads an event with ${what}`, () => {
    const [event] = eventReadings([record as unknown as DetailedEvent]);
    assert.partialDeepStrictEqual(withoutUndefined(event!), expected);
    for (const quantity of ['lossDb', 'reflectanceDb', 'slopeDbPerKm', 'cumulativeDb'] as const)
      assert.equal(event![quantity], (expected as Partial<EventReading>)[quantity], quantity);
  });

test('a slope is not counted as an event, neither for numbers nor for icons', () => {
  const auto = { EventType: 'AUTO', ReflectionLoss: -40 };
  const events = eventReadings([auto, { ...auto, loss: 0.2 }, { EventType: 'Slope' }, auto, { EventType: 'Slope' }]);
  assert.deepEqual(
    events.map(({ number, icon }) => `${number} ${icon}`),
    ['1 First_Connect', '2 Reflectance', ' Slope', '3 Receive_Cable', ' Slope'],
  );
});
