import assert from 'node:assert/strict';
import { test } from 'node:test';
import { CdmUtilities, rehydrateCdmFor1_8, type CDM } from '#cdm';
import { otdrDocument } from '#test/builders/otdr-document';

test("reads the values of one wavelength, and logs what it can't find", (t) => {
  const complaint = t.mock.method(console, 'error', () => {});
  const utilities = new CdmUtilities();
  const document = rehydrateCdmFor1_8(otdrDocument({ wavelengthsNm: [1310, 1625], samples: 50 }));
  document.tests[1]!.description = 'long.sor';
  assert.equal(utilities.getPulseWidth(document, 1625), '100ns');
  assert.equal(utilities.getTraceData(document, 1625)?.length, 50);
  assert.equal(utilities.getDescription(document, 1625), 'long.sor');
  assert.equal(utilities.getDistanceUnits(document), 'km');
  const [event] = utilities.getEventsDetailedTableSmall(document, 1625)!;
  assert.ok('distance' in event! && !('sectionLength' in event));
  assert.equal(complaint.mock.callCount(), 0);

  const empty = { assetInfo: { assetType: '' }, tests: [{ type: 'OTDR' }] } as unknown as CDM;
  assert.deepEqual([utilities.getEventsDetailedTable(empty), utilities.getEventsTable(empty)], [undefined, undefined]);
  assert.equal(complaint.mock.callCount(), 2);
  assert.equal(utilities.getResolutionAtLocation(empty, 3), 0);
});
