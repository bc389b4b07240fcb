import { teachWindowManners } from './window-manners.ts';

it('keeps browser shortcuts and menus away, and leaves editing alone', () => {
  teachWindowManners(document);
  document.body.innerHTML = '<input /><p>Fibre</p>';
  const isLeft = (selector: string, event: Event) => document.querySelector(selector)?.dispatchEvent(event);
  const options = { bubbles: true, cancelable: true };
  const key = (name: string) => new KeyboardEvent('keydown', { ...options, ctrlKey: true, key: name });

  expect(isLeft('p', key('N'))).toBe(false);
  expect(isLeft('input', key('c'))).toBe(true);
  expect([isLeft('p', key('a')), isLeft('input', key('a'))]).toEqual([false, true]);
  expect(isLeft('p', new MouseEvent('contextmenu', options))).toBe(false);
  expect(isLeft('input', new MouseEvent('contextmenu', options))).toBe(true);
  expect(isLeft('p', new Event('drop', options))).toBe(false);
});
