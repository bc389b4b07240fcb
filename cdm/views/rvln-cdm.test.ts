import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { CDM, CombinedTest, IlOrlResult } from '#cdm';
import { combinedDocument } from '#test/builders/combined-document';
import { otdrDocument } from '#test/builders/otdr-document';
import { cdmFor } from './choose-view.ts';
import { OtdrCdm } from './otdr-cdm.ts';
import { RvlnCdm } from './rvln-cdm.ts';

const document = combinedDocument({ samples: 50 });
/** Returns a copy of `document` with other IL/ORL data, and with other members in the first OTDR result. */
function changed(ilOrl: { fiberLengthM?: number; measuredResults?: IlOrlResult[] }, otdr = {}): CDM<CombinedTest> {
  const copy = structuredClone(document);
  const { OTDR, bidirIlOrl } = copy.tests[0].results.data.ravlSeqTests!;
  bidirIlOrl!.results!.data = ilOrl;
  Object.assign(OTDR!.results!.data!.otdrResults!.measuredResults![0]!, otdr);
  return copy;
}

test('the OTDR test inside a combined result reads like a separate one', () => {
  const view = cdmFor(document);
  assert.ok(view instanceof RvlnCdm && view.isValid() && view.hasIlOrl());
  assert.deepEqual(view.otdr()?.wavelengths(), [1310, 1310, 1550, 1550]);
  assert.equal(view.otdr()?.isValid(), false);
  assert.equal(view.ilOrlCableId, 'EG-0412');
  assert.deepEqual(new RvlnCdm(otdrDocument({ samples: 50 })).ilOrl(), []);
  assert.ok(cdmFor(otdrDocument({ samples: 50 })) instanceof OtdrCdm);
});

test('the length comes from the loss test, else from a length that the OTDR measured', () => {
  const length = (ilOrlM: number | undefined, otdr: object) =>
    new RvlnCdm(changed({ fiberLengthM: ilOrlM }, otdr)).ilOrlFiberLengthM;
  assert.equal(length(1234.5, { fiberLengthM: 9 }), 1234.5);
  assert.equal(length(0, { fiberLengthM: 9 }), 0);
  assert.equal(length(undefined, { fiberLengthM: 0, fiberLength: 2.5 }), 2500);
  assert.equal(length(undefined, { fiberLengthM: 0 }), undefined);
});

test('the worst return loss is the smaller of both ends', () => {
  const rows = [
    { wavelength: 1550, linkOrlAdB: 45.2, linkOrlBdB: 43.8 },
    null as unknown as IlOrlResult, // written by some instruments
    { wavelengthNm: 1625, linkOrlAdB: 45.2, linkOrlBdB: 43.8, worstOrl: 40 },
    { linkOrlBdB: 43.8 },
    {},
  ];
  const read = new RvlnCdm(changed({ measuredResults: rows })).ilOrl();
  assert.deepEqual(
    read.map(({ worstOrl }) => worstOrl),
    [43.8, 40, 43.8, undefined],
  );
  assert.equal(read[0]?.wavelengthNm, 1550);
});
