import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type CDM, LINK_LOSS_SENTINEL, type MeasuredResult, type OtdrSettings, rehydrateCdmFor1_8 } from '#cdm';
import { olderOtdrDocument } from '#test/builders/older-otdr-document';
import { otdrDocument } from '#test/builders/otdr-document';
import { OtdrCdm } from './otdr-cdm.ts';
import { OtdrMeasurement } from './otdr-measurement.ts';
import { parsePulseToNs, parseRangeToKm } from './quantities.ts';

const options = { launchKm: 0.5, samples: 500 };
const readings = (cdm: CDM) =>
  new OtdrCdm(cdm).measurements().map((measurement) => ({
    wavelengthNm: measurement.wavelengthNm,
    pulseNs: parsePulseToNs(measurement.pulseWidth),
    rangeKm: parseRangeToKm(measurement.range),
    resolutionM: measurement.resolutionM,
    averagingTimeSec: measurement.averagingTimeSec,
    index: measurement.indexOfRefraction,
    launchM: measurement.launchCableStartM,
    lengthM: measurement.fiberLengthM,
    lengthKm: measurement.fiberLengthKm,
    lossDb: measurement.linkLossDb,
    lossPerKm: measurement.avgLossPerKm,
    noiseDb: measurement.noiseFloorDb,
    spacing: measurement.timeSpacingUnit,
    fiber: [measurement.fiberNumber, measurement.cableId, measurement.locationB],
    firstSampleKm: measurement.raw!.trace![0]!.x - measurement.startKm,
    events: measurement.normalizedEvents().map(({ raw, ...event }) => event),
  }));

test('every schema version reads the same', () => {
  const current = readings(rehydrateCdmFor1_8(otdrDocument(options)));
  assert.equal(current.length, 2);
  assert.equal(current[0]?.firstSampleKm, -0.5);
  for (const version of ['1.5.0', '1.7.0'] as const)
    assert.deepEqual(readings(olderOtdrDocument(version, options)), current, version);
});

test('chooses a measurement by wavelength, number or text', () => {
  const view = new OtdrCdm(otdrDocument({ wavelengthsNm: [1310, 1625], directions: ['A->B', 'B->A'], samples: 50 }));
  assert.deepEqual(view.wavelengths(), [1310, 1310, 1625, 1625]);
  assert.equal(view.measurement('1625')?.wavelengthNm, 1625);
  assert.equal(view.measurement()?.wavelengthNm, 1310, '1550 was not measured: the first stands in');
  assert.equal(view.lookupWavelengthTestIndex(1625), 3, 'the last test of the wavelength');
  assert.equal(view.lookupWavelengthTestIndex(1550), 0);
  const other = otdrDocument({ wavelengthsNm: [1550, 1625], samples: 50 });
  assert.deepEqual(OtdrCdm.getCommonWavelengths(view.raw, other), [1625, 1625]);
});

test('a damaged document gives no values and no errors', () => {
  for (const damaged of [undefined, {}, { tests: 'none' }, { tests: [{ type: 'OTDR' }, null] }]) {
    const view = new OtdrCdm(damaged as CDM | undefined);
    assert.deepEqual(view.measurements(), []);
    for (const value of [view.measurement(), view.testTime, view.distanceUnits]) assert.equal(value, undefined);
  }
  const empty = new OtdrMeasurement();
  for (const value of [empty.avgLossPerKm, empty.launchCableStartM, empty.maxReflectanceDb])
    assert.equal(value, undefined);
});

test('the worst connector is one of the link', () => {
  const events = [
    { EventType: 'ConnectorOtdr', distance: -0.5, ReflectionLoss: -20 },
    { EventType: 'Launch_Cable', distance: 0, loss: 0.4, ReflectionLoss: -50 },
    { EventType: 'Splice', distance: 2, loss: 1 },
    { EventType: 'Reflectance', distance: 3, loss: 0.9, ReflectionLoss: -30, isEventFalse: true },
    { EventType: 'Fantome', distance: 4, ReflectionLoss: -25 },
    { EventType: 'Receive_Cable', distance: 5, loss: 0.5, ReflectionLoss: -45 },
    { EventType: 'Reflectance', distance: 5.2, loss: 0.8, ReflectionLoss: -35 },
    { EventType: 'FiberEnd', distance: 5.5, ReflectionLoss: -14 },
  ];
  const { maxConnectorLossDb, maxReflectanceDb } = new OtdrMeasurement(undefined, { eventsDetailed: events });
  assert.deepEqual([maxConnectorLossDb, maxReflectanceDb], [0.5, -45]);
});

test('values that an instrument left open count as missing', () => {
  const measured = (raw: MeasuredResult, settings?: OtdrSettings) => new OtdrMeasurement(settings, raw);
  assert.equal(measured({ linkLossdB: LINK_LOSS_SENTINEL }).linkLossDb, undefined);
  assert.equal(measured({ linkLossdB: 0 }).linkLossDb, 0);
  assert.equal(measured({ avgLossPerKm: 0, linkLossdB: 7, fiberLengthM: 20000 }).avgLossPerKm, 0.35);
  assert.equal(measured({ avgLossPerKm: 0, linkLossdB: 7 }).avgLossPerKm, undefined);
  const events = [-52.3, -45.1, 0].map((reflectancedB) => ({ eventType: 'Reflection', reflectancedB }));
  const end = { eventType: 'Fiber End', reflectancedB: -14.7 };
  assert.equal(measured({ events: [...events, end] }).maxReflectanceDb, -45.1);
  assert.equal(measured({}, { launchCable: { startDistance: 0 }, launchCableLength: 0.5 }).launchCableStartM, 0);
});
