import assert from 'node:assert/strict';
import { test } from 'node:test';
import { workingEvent } from './working-event.ts';

const alarms = { lossAlarmFailed: true, reflAlarmFailed: true, slopeAlarmFailed: true };

test('types without a loss or a verdict show neither', () => {
  const first = workingEvent(
    { eventType: 'First Connector', sectionLossdB: 0.3, lzData: { lossdB: 0.3 }, ...alarms },
    0,
  );
  const { EventType, loss, Spliceloss, lossAlarmFailed, spliceLossThresholdPass } = first;
  assert.deepEqual([EventType, loss, Spliceloss], ['ConnectorOtdr', null, null]);
  assert.deepEqual([lossAlarmFailed, spliceLossThresholdPass], [false, 'UNKNOWN']);
  const marker = workingEvent({ eventType: 'Marker', lossdB: 0.3, ...alarms }, 0);
  assert.deepEqual([marker.loss, marker.lossAlarmFailed], [0.3, false]);
  const splice = workingEvent({ eventType: 'Splice', ...alarms }, 0);
  assert.ok(splice.lossAlarmFailed && !('spliceLossThresholdPass' in splice));
});

test('metres become kilometres, and the values of the instrument come first', () => {
  const event = workingEvent(
    {
      eventType: 'Splice',
      distanceM: 1523.4,
      distance: 1523.4,
      slopedBkm: 9,
      lzData: { slopedBkm: 0.3, peakPoint: 7 },
    },
    4,
  );
  assert.deepEqual([event.eventId, event.distance, event.Slope, event.PeakPoint], [5, 1.5234, 0.3, 7]);
  assert.deepEqual([event.loss, event.Totalloss, event.EndPrev], [null, null, 0]);
  assert.equal(workingEvent({ eventType: 'Splice', distance: 2.5 }, 0).distance, 2.5);
});

test('events of older schemas keep their names and kilometres', () => {
  const older = { type: 'Splice', distance: 1.2, distanceM: 1200, loss: 0.1, slope: 0.35 };
  assert.deepEqual(workingEvent(older, 2), {
    type: 'Splice',
    distance: 1.2,
    loss: 0.1,
    slope: 0.35,
    eventId: 3,
    EventType: 'Splice',
    Slope: 0.35,
  });
});
