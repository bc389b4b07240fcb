import assert from 'node:assert/strict';
import { test } from 'node:test';
import { testTypes } from '#cdm';
import { documents } from '#test/builders/documents';
import { checkCdm } from './schema.ts';

const results = { status: 'pass', testTime: '2026-12-17T10:00:00', data: {} };
const document = { assetInfo: { assetType: 'OTDR' }, tests: [{ type: 'x', label: 'y', results, more: 1 }], more: 1 };
const testWith = (changes: object) => ({ ...document, tests: [{ ...document.tests[0], ...changes }] });

test('accepts documents with the members that every result needs', () => {
  for (const type of Object.keys(testTypes) as (keyof typeof testTypes)[])
    assert.ok(checkCdm(documents[type]()).ok, type);
  assert.ok(checkCdm(document).ok);
  for (const assetInfo of ['OTDR 4', ['OTDR 4'], 4]) assert.ok(checkCdm({ ...document, assetInfo }).ok, 'older ones');
});

for (const [path, refused] of Object.entries({
  '': { assetInfo: document.assetInfo },
  '/tests': { ...document, tests: [] },
  '/assetInfo': { ...document, assetInfo: {} },
  '/assetInfo/model': { ...document, assetInfo: { assetType: 'OTDR', model: 4 } },
  '/cdmVersion': { ...document, cdmVersion: 2.2 },
  '/tests/0': testWith({ label: undefined }),
  '/tests/0/results': testWith({ results: { ...results, data: undefined } }),
  '/tests/0/results/data': testWith({ results: { ...results, data: [] } }),
  '/tests/0/results/testTime': testWith({ results: { ...results, testTime: 5 } }),
}))
  test(`names what is wrong at "${path}"`, () => {
    const checked = checkCdm(refused);
    assert.deepEqual(checked.ok || checked.errors.map((error) => error.path), [path]);
  });
