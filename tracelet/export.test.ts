import { OtdrCdm, rehydrateCdmFor1_8, RvlnCdm, storedForm, type CDM, type CombinedTest, type OtdrTest } from '#cdm';
import { combinedDocument } from '#test/builders/combined-document';
import { otdrDocument } from '#test/builders/otdr-document';
import { sorFile } from '#test/builders/sor-file';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { computeCdmCheckSum } from './checksum.ts';
import { cdmExportStrip } from './export.ts';
import { parseSorMsor } from './sor/parse-sor.ts';

const opened = (seed: number) =>
  rehydrateCdmFor1_8(parseSorMsor(sorFile({ samples: 400, seed }), '7.sor').cdm as CDM<OtdrTest>);
const measuredOf = (cdm: CDM<OtdrTest>) => cdm.tests[0].results.data.otdrResults!.measuredResults!;

/** Exports a result, and returns what another copy of Lumatrace reads. */
function sent<Test>(cdm: CDM<Test>): CDM<Test> {
  const received = JSON.parse(JSON.stringify(cdmExportStrip(cdm as unknown as CDM))) as CDM<Test>;
  assert.equal(received.checkSum, computeCdmCheckSum(received as unknown as CDM));
  return received;
}

test('an exported result is small, has a checksum, and opens as it was', () => {
  const cdm = opened(1);
  const before = structuredClone(cdm);
  const received = sent(cdm);
  assert.deepEqual(structuredClone(cdm), before, 'the result itself stays');
  assert.deepEqual(Object.keys(measuredOf(received)[0]!).includes('trace'), false);

  const [again] = measuredOf(rehydrateCdmFor1_8(structuredClone(received)));
  assert.deepEqual(again!.trace, measuredOf(cdm)[0]!.trace);
  assert.deepEqual(again!.eventsDetailed, measuredOf(cdm)[0]!.eventsDetailed);

  received.tests[0].results.status = 'pass';
  assert.notEqual(received.checkSum, computeCdmCheckSum(received));
});

test('edited events and loss profiles are exported whole', () => {
  const edited = opened(1);
  measuredOf(edited)[0]!.eventsEdited = true;
  assert.ok(measuredOf(sent(edited))[0]!.eventsDetailed);

  const profile = opened(1);
  profile.tests[0].label = 'loss profile';
  assert.ok(measuredOf(sent(profile))[0]!.trace);
});

test('two traces of one wavelength keep their place behind the launch cable', () => {
  const both = rehydrateCdmFor1_8(otdrDocument({ wavelengthsNm: [1550], launchKm: 1, samples: 50 }));
  const [result] = measuredOf(both);
  measuredOf(both).push({ ...result!, direction: 'B->A' });
  const received = rehydrateCdmFor1_8(sent(both));
  const starts = new OtdrCdm(received as unknown as CDM)
    .measurements()
    .map(({ raw, startKm }) => (raw!.trace![0]!.x - startKm).toFixed(9));
  assert.deepEqual(starts, ['-1.000000000', '-1.000000000']);
});

for (const launchKm of [0, 0.5])
  test(`trace and events stay in place through workers, saves and exports, behind ${launchKm} km of launch cable`, () => {
    const separate = otdrDocument({ launchKm, samples: 50 });
    const combined = sent(combinedDocument({ launchKm, samples: 50 })); // packed, as other programs send it
    for (const start of [separate, combined] as CDM[]) {
      const read = (cdm: CDM) => rehydrateCdmFor1_8(JSON.parse(JSON.stringify(cdm)) as CDM);
      const first = read(start);
      const expected = placesIn(first);
      const size = JSON.stringify(storedForm(first)).length;
      const fromWorker = structuredClone(first); // workers return clones
      const saved = read(storedForm(fromWorker));
      const exported = read(sent(saved));
      for (const cdm of [fromWorker, saved, exported, read(storedForm(exported))])
        assert.deepEqual(placesIn(cdm), expected);
      assert.equal(JSON.stringify(storedForm(fromWorker)).length, size);
      assert.ok(size < 1.1 * JSON.stringify(start).length, 'what reading rebuilds is not stored');
    }
  });

/** Returns the distances of the first sample and of the events from the start of the fibre, for each result. */
const placesIn = (cdm: CDM) =>
  (cdm.tests[0].type === 'ravlin' ? new RvlnCdm(cdm).otdr()! : new OtdrCdm(cdm))
    .measurements()
    .map(({ raw, startKm }) => [
      raw!.direction ?? raw!.lzDirection,
      (raw!.trace![0]!.x - startKm).toFixed(6),
      ...raw!.eventsDetailed!.map(({ distance }) => distance?.toFixed(6)),
    ]);

test('both directions of a combined result keep their own trace', () => {
  const [there, back] = [opened(1), opened(2)].map((cdm) => measuredOf(cdm)[0]!);
  const { configuration } = opened(1).tests[0];
  const points = (measured: typeof there) => structuredClone({ ...measured!, lzViewData: undefined });
  const measuredResults = [points(there), { ...points(back), direction: 'B->A' }];
  const OTDR = { configuration, results: { data: { otdrResults: { measuredResults } } } };
  const combined: CDM<CombinedTest> = {
    assetInfo: { assetType: 'combined' },
    tests: [
      { type: 'ravlin', label: 'x', results: { status: 'pass', testTime: '', data: { ravlSeqTests: { OTDR } } } },
    ],
  };
  const { tests } = rehydrateCdmFor1_8(sent(combined) as unknown as CDM) as unknown as CDM<CombinedTest>;
  const received = tests[0].results.data.ravlSeqTests!.OTDR!.results!.data!.otdrResults!.measuredResults!;
  assert.deepEqual(
    received.map(({ direction }) => direction),
    ['A->B', 'B->A'],
  );
  received.forEach(({ trace }, i) =>
    trace!.forEach(({ x, y }, k) => {
      const sample = measuredResults[i]!.trace![k]!;
      assert.ok(Math.abs(x - sample.x) < 1e-6 && Math.abs(y - sample.y) < 1e-6);
    }),
  );
});
