import assert from 'node:assert/strict';
import { test } from 'node:test';
import { rehydrateCdmFor1_8, storedForm, type CDM } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { readTraces } from '#readings/trace/read-traces';
import { otdrDocument } from '#test/builders/otdr-document';
import { setEndEvent, setStartEvent } from './boundary-events.ts';
import { applyLaunchCableCompensation } from './move-distances.ts';

const opened = (document: CDM): CDM => rehydrateCdmFor1_8(storedForm(document));
const measured = () => opened(otdrDocument({ samples: 16_000, launchKm: 0.5 }));
const tagged = (document: CDM) =>
  measurementsOf(document)[0]!.source.raw!.eventsDetailed!.flatMap(({ EventType = '', distance = 0, Comments }) =>
    ['START', 'END', 'AUTO'].includes(EventType)
      ? [`${EventType} ${Math.abs(distance).toFixed(1)} ${Comments ?? ''}`.trim()]
      : [],
  );

test('distances count from the event that becomes the start, also when the result is read again', () => {
  const document = measured();
  const levelAt = (cdm: CDM, km: number) => readTraces(cdm)[0]!.db[readTraces(cdm)[0]!.km.findIndex((at) => at >= km)]!;
  const before = levelAt(document, 5);
  const lengthM = measurementsOf(document)[0]!.source.fiberLengthM!;
  const { success, shiftDistance } = setStartEvent(document, 2.15, 'HCF-ADAPTER', 25, undefined, 1, 'here');
  assert.ok(success && Math.abs(shiftDistance - 2.1) < 0.002);
  assert.ok(setEndEvent(document, 8.02 - shiftDistance));
  for (const cdm of [document, opened(document)]) {
    assert.deepEqual(tagged(cdm), ['START 0.0 here', 'END 5.9']);
    assert.equal(levelAt(cdm, 5 - shiftDistance), before);
    assert.ok(Math.abs(measurementsOf(cdm)[0]!.source.fiberLengthM! - lengthM + shiftDistance * 1000) < 0.01);
  }
});

test('without an event near the position a new one is inserted, and the old start loses its tag', () => {
  const document = measured();
  setStartEvent(document, 2.1, 'SPLICE', 3, 0);
  assert.deepEqual(setStartEvent(document, 3.7, 'SPLICE', 3, 0), { success: true, shiftDistance: 0 });
  assert.deepEqual(tagged(document), ['AUTO 2.1', 'START 3.7']);
  assert.equal(setEndEvent(document, 60), false);
  assert.deepEqual(tagged(document), ['AUTO 2.1', 'START 3.7']);
});

test('a launch cable of solid fibre gets its true length', () => {
  const document = measured();
  const [before] = readTraces(document);
  applyLaunchCableCompensation(document, 0, 1);
  assert.equal('metadata' in document.tests[0], false);
  applyLaunchCableCompensation(document, 0.5, 1);
  const [after] = readTraces(opened(document));
  const near = (km: number, wanted: number) => assert.ok(Math.abs(km - wanted + 0.23234) < 1e-6, `${km}, ${wanted}`);
  near(after!.km.at(-1)!, before!.km.at(-1)!);
  after!.events.forEach(({ km }, index) => near(km, before!.events[index]!.km));
});
