import { safeFileName, uniqueNames } from './safe-file-name.ts';

it.each([
  ['OTDR-2024-05-06T07:08:09Z-r1.json', 'OTDR-2024-05-06T07_08_09Z-r1.json'],
  ['../../etc/passwd', '.._.._etc_passwd'],
  ['A/B\\C', 'A_B_C'],
  ['..', '_'],
  ['nul.json', '_nul.json'],
  ['Kirkbrae – Millbank', 'Kirkbrae – Millbank'],
])('%s is stored as %s', (name, safe) => expect(safeFileName(name)).toBe(safe));

it('shortens a long name by its bytes, cuts no character, and keeps what tells it apart', () => {
  const long = (end: string) => safeFileName(`${'Щит 😀'.repeat(60)} ${end}`);
  expect(long('2026-03-07 09-05-02.pdf')).toMatch(/^(Щит 😀)+[Щит ]*…[Щит 😀]* 2026-03-07 09-05-02\.pdf$/u);
  expect(new TextEncoder().encode(long('a.pdf')).length).toBeLessThanOrEqual(200);
});

it('numbers equal names, whatever their case', () => {
  const unique = uniqueNames();
  expect(['a.json', 'A.json', 'a.json', 'b'].map(unique)).toEqual(['a.json', 'A (2).json', 'a (3).json', 'b']);
});
