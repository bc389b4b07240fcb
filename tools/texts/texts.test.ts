import assert from 'node:assert/strict';
import { test } from 'node:test';
import { bringUpToDate, isTranslated } from './compare.ts';

test('a translation counts only with the placeholders of its source', () => {
  const source = 'Moved {$count} files';
  for (const [definition, counts] of [
    ['{$count} Dateien verschoben', true],
    ['Dateien verschoben', false],
    ['{$anzahl} Dateien verschoben', false],
    ['', false],
  ] as const)
    assert.equal(isTranslated({ term: '1', source, definition }), counts);
});

test('translations stay with their texts, those of old texts go', () => {
  const texts = new Map([
    ['1', 'Fiber'],
    ['2', 'Cable'],
  ]);
  const file = [
    { term: '1', source: 'Fiber', definition: 'Faser' },
    { term: '3', source: 'Gone', definition: 'Weg' },
  ];
  assert.deepEqual(bringUpToDate(texts, file), [
    { term: '2', source: 'Cable', definition: '' },
    { term: '1', source: 'Fiber', definition: 'Faser' },
  ]);
});
