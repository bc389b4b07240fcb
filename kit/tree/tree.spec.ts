import { rowOf, treeKey, treeRows, type TreeItem } from './tree-rows.ts';

const item = (id: string, ...children: TreeItem[]): TreeItem => ({ id, name: id, children });
const items = [item('ring', item('east', item('c1')), item('west')), item('tower')];
const rows = treeRows(items, new Set(['ring', 'tower']));

it('shows the children of open items', () => {
  expect(rows.map(({ item, level }) => `${level} ${item.id}`)).toEqual(['0 ring', '1 east', '1 west', '0 tower']);
});

it('finds the closed item above a hidden one', () => {
  expect(rowOf(rows, 'c1')?.item.id).toBe('east');
  expect(rowOf(rows, 'west')?.item.id).toBe('west');
});

it('moves and opens by keys', () => {
  const cases = [
    ['ArrowDown', 0, { goTo: 1 }],
    ['ArrowDown', 3, { goTo: 3 }],
    ['ArrowRight', 0, { goTo: 1 }],
    ['ArrowRight', 1, 'toggle'],
    ['ArrowRight', 3, undefined],
    ['ArrowLeft', 0, 'toggle'],
    ['ArrowLeft', 2, { goTo: 0 }],
    ['End', 0, { goTo: 3 }],
    ['a', 0, undefined],
  ] as const;
  for (const [key, index, expected] of cases) expect(treeKey(key, rows, index), `${key} in ${index}`).toEqual(expected);
});
