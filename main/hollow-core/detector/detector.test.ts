import assert from 'node:assert/strict';
import { test } from 'node:test';
import { drawTrace, type FiberLink } from '#test/builders/fiber-link';
import { detectEvents } from './detect-events.ts';
import { convertEventsToCdm } from './event-rows.ts';
import { forceLsaToFiberSlope, performLSA } from './line-fit.ts';
import { createDetectionParams, DetectionProfile, validateDetectionParams } from './profiles.ts';

const acquisition = {
  pulseNs: 100,
  groupIndex: 1.468,
  backscatterDb: -80,
  noiseFloorDb: -34,
  startKm: 0,
  stepKm: 0.002,
  samples: 8000,
  seed: 3,
};

function eventsOf(link: FiberLink, profile: DetectionProfile) {
  const y = drawTrace(link, acquisition).map((level) => -level);
  const trace = { x: y.map((_, i) => i * acquisition.stepKm), y };
  const timeSpacingUnit = (acquisition.stepKm * 2 * 1.468) / 299792.458;
  const otdrTest = { trace, pulseWidth: 100, timeSpacingUnit, indexOfRefraction: 1.468, noiseFloor98Db: -34 };
  return convertEventsToCdm(otdrTest, detectEvents(otdrTest, {}, profile), profile);
}

test('finds and measures the events on ordinary fibre', () => {
  const events = [
    { km: 3, lossDb: 0.2 },
    { km: 6, lossDb: 0.5, reflectanceDb: -45 },
    { km: 9, lossDb: 0.1 },
  ];
  const link = { lengthKm: 12, attenuationDbKm: 0.2, events, endReflectanceDb: -70 };
  const found = eventsOf(link, DetectionProfile.SMF_STD);
  assert.deepEqual(
    found.map(({ EventType, EventNature }) => [EventType, EventNature]),
    [
      ['Launch_Cable', 'SPLICE'],
      ['Splice', 'SPLICE'],
      ['ConnectorOtdr', 'REFLECTION'],
      ['Splice', 'SPLICE'],
      ['FiberEnd', 'SPLICE'],
    ],
  );
  events.forEach(({ km, lossDb }, index) => {
    const event = found[index + 1]!;
    assert.ok(Math.abs(event.distance! - km) < 0.02, `${event.distance} km is not ${km}`);
    assert.ok(Math.abs(event.loss! - lossDb) < 0.03, `${event.loss} dB is not ${lossDb}`);
    assert.ok(Math.abs(event.Slope! + 0.2) < 0.02, `${event.Slope} dB/km`);
  });
  // small losses in hollow core don't count as events
  assert.equal(eventsOf(link, DetectionProfile.HCF_UNIDIR).length, 3);
});

test('parameters out of range are refused by the first rule that they break', () => {
  for (const profile of Object.values(DetectionProfile)) validateDetectionParams(createDetectionParams(profile));
  for (const [changed, message] of [
    [{ splice_th_db: 1.01 }, 'Invalid splice_th_db: 1.01 (must be 0-1.0 dB)'],
    [{ min_snr: 40, hist_expand: 0.5 }, 'Invalid min_snr: 40 (must be 0-30 dB)'],
    [{ min_mean_filter_length: 0 }, 'Invalid filter length range: 0 - 1000'],
  ] as const)
    assert.throws(() => validateDetectionParams(createDetectionParams('SMF standard', changed)), { message });
});

test('a fitted line can be limited to the slopes of fibre', () => {
  const rising = Float64Array.from({ length: 11 }, (_, i) => i);
  const fit = performLSA(rising, 0, 10, 1);
  assert.deepEqual([fit.slope, fit.offset, fit.rSquared], [1, 0, 1]);
  forceLsaToFiberSlope(fit, 0.5, 1, rising);
  assert.deepEqual([fit.slope, fit.offset, fit.rSquared], [0, 5, 0]);
});
