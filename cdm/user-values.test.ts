import assert from 'node:assert/strict';
import { test } from 'node:test';
import { documents } from '#test/builders/documents';
import { applyUserValues } from './user-values.ts';

test("the user's label counts, else the document's own, never the technician", () => {
  const labelOf = (location: string | undefined, hasPlace = true) => {
    const document = documents.tier1();
    if (!hasPlace) delete document.tests[0].testLocations;
    return applyUserValues(document, { _id: '1', location }).tests[0].testLocations?.[0]?.label;
  };
  assert.deepEqual([labelOf('Mine'), labelOf(''), labelOf('', false)], ['Mine', 'SR-07 Rack 4', '--']);
});
