import assert from 'node:assert/strict';
import { test } from 'node:test';
import { clarponDocument, ontDetectionDocument } from '#test/builders/pon-documents';
import { ontView, ponView } from './pon-views.ts';

test('each kind of PON is written as its own configuration wants it', () => {
  const [found] = ontDetectionDocument().tests;
  const [gpon, xgspon] = ontView(found);
  assert.partialDeepStrictEqual(gpon, { kind: 'GPON', oltIdLabel: 'OLT-ID (dec)', oltId: '0 10 255 7' });
  assert.partialDeepStrictEqual(xgspon, { oltIdLabel: 'OLT-ID (hex)', oltId: '00 00 0C 03', ontStatus: 'RANGING' });
  assert.match(gpon!.ontSerialNumber, /^44 4D 4F 54( [\dA-F]{2}){4}$/);

  const [measured] = clarponDocument().tests;
  const { xgspon: only } = measured.results.data;
  const shown = ponView({
    ...measured,
    configuration: { ponLocationLabel: 'Port 3' },
    results: { ...measured.results, data: { xgspon: only } },
  });
  assert.equal(shown.length, 1);
  assert.partialDeepStrictEqual(shown[0], {
    kind: 'XGS-PON',
    oltId: '00 0A FF 07',
    odnClass: 'N1',
    tolDbm: 3.5,
    signalStatus: 'OK',
    location: 'Port 3',
    odnClassSetup: undefined,
  });
});
