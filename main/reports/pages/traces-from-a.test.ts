import assert from 'node:assert/strict';
import { test } from 'node:test';
import { rehydrateCdmFor1_8 } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { levelAt } from '#readings/trace/levels';
import { readTraces } from '#readings/trace/read-traces';
import { otdrDocument } from '#test/builders/otdr-document';
import { tracesFromA } from './traces-from-a.ts';

for (const launchKm of [0, 0.5])
  test(`a trace from end B has its events where that from A has them, behind a launch fibre of ${launchKm} km`, () => {
    const document = rehydrateCdmFor1_8(
      otdrDocument({ wavelengthsNm: [1310], directions: ['A->B', 'B->A'], launchKm, samples: 12000 }),
    );
    const traces = readTraces(document);
    const [fromA, fromB] = tracesFromA(traces, measurementsOf(document));
    assert.equal(fromA, traces[0]);
    const splicesOf = ({ events }: typeof fromA & object) =>
      events.flatMap(({ type, km }) => (type === 'Splice' ? km.toFixed(3) : [])).sort();
    assert.deepEqual(splicesOf(fromB!), splicesOf(fromA!));
    assert.ok(fromB!.km.every((km, index, all) => km >= 0 && (!index || km > all[index - 1]!)));
    for (const km of [1, 7, 12]) assert.equal(levelAt(fromB!, km), levelAt(traces[1]!, 12.4 - km), `${km} km`);
  });
