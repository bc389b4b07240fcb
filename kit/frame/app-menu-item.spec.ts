import { visibleMenuItems } from './app-menu-item.ts';

it('leaves out hidden items, and those whose sub-items are all hidden', () => {
  const items = [
    { text: 'Plain' },
    { text: 'Hidden', visible: false },
    { text: 'Empty', route: 'empty', subItems: [{ text: 'a', visible: false }] },
    { text: 'Open', subItems: [{ text: 'a', visible: false }, { text: 'b' }] },
  ];
  expect(visibleMenuItems(items)).toEqual([{ text: 'Plain' }, { text: 'Open', subItems: [{ text: 'b' }] }]);
});
