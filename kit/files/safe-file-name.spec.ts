import { safeFileName, uniqueNames } from './safe-file-name.ts';

it.each([
  ['OTDR-2024-05-06T07:08:09Z-r1.json', 'OTDR-2024-05-06T07_08_09Z-r1.json'],
  ['../../etc/passwd', '.._.._etc_passwd'],
  ['A/B\\C', 'A_B_C'],
  ['..', '_'],
  ['nul.json', '_nul.json'],
  ['Kirkbrae – Millbank', 'Kirkbrae – Millbank'],
])('%s is stored as %s', (name, safe) => expect(safeFileName(name)).toBe(safe));

it('numbers equal names, whatever their case', () => {
  const unique = uniqueNames();
  expect(['a.json', 'A.json', 'a.json', 'b'].map(unique)).toEqual(['a.json', 'A (2).json', 'a (3).json', 'b']);
});
