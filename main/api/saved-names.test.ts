import assert from 'node:assert/strict';
import { test } from 'node:test';
import { pictureName, printName } from './saved-names.ts';

test('file names of printed pages and pictures', () => {
  assert.equal(printName('A.b.sor', 'T'), 'A.b_rendered_T.pdf');
  assert.equal(printName('../a/b.sor', 'T'), '.._a_b_rendered_T.pdf');
  assert.equal(printName('Report', 'T'), 'Report_rendered_T.pdf');
  assert.equal(pictureName('trace.sor', 'T'), 'trace_T.png');
  assert.equal(pictureName('trace', 'T'), 'trace');
});
