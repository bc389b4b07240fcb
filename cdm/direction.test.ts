import assert from 'node:assert/strict';
import { test } from 'node:test';
import { inferDirectionFromName, normalizeDir } from './direction.ts';

test('every stored form of a direction becomes one of three', () => {
  const forms = {
    'A->B': [' a>b ', 'A > B', 'B<-A', 'b<a'],
    'B->A': ['B->A', 'A<-B', 'A<B', 'BA_REV'],
    BiDi: ['BiDi'],
    '': ['bidi', 'A - > B', 'A<->B', 'A->A', '', undefined, null],
  };
  for (const [direction, stored] of Object.entries(forms))
    for (const text of stored) assert.equal(normalizeDir(text), direction, `${text}`);
});

test('a name has a direction when its letters A and B stand alone', () => {
  for (const name of ['Span5_A-B_1550.sor', 'A to B', 'a-b5', 'x_a-b_b-a', 'a-to-b', 'F7 a->b.sor', 'a_b'])
    assert.equal(inferDirectionFromName(name), 'A->B', name);
  for (const name of ['fiber_b2a.sor', 'BtoA', 'b - a']) assert.equal(inferDirectionFromName(name), 'B->A', name);
  for (const name of ['a2b5', 'a_to_b', 'database-b', 'a→b', undefined])
    assert.equal(inferDirectionFromName(name), undefined, name);
});
