import assert from 'node:assert/strict';
import { test } from 'node:test';
import { lengthText, numberText, wavelengthText } from './number-text.ts';

for (const [value, decimals, locale, unit, text] of [
  [12400, 2, 'en', 'm', '12,400.00 m'],
  [12400, 2, 'de', 'm', '12.400,00 m'],
  [12400, 2, 'fr', 'm', '12 400,00 m'],
  [1234.5, 1, 'es', '', '1.234,5'],
  [1.005, 2, 'en', '', '1.01'],
  [-0.0004, 3, 'en', 'dB', '0.000 dB'],
  ['-45.255', 2, 'de', 'dB', '-45,26 dB'],
  [1310.1, undefined, 'de', '', '1310,1'],
  [2, undefined, 'en', '', '2'],
  ['', 2, 'en', 'dB', '--'],
  [null, 2, 'en', 'dB', '--'],
] as const)
  test(`writes ${value} as ${text}`, () =>
    assert.equal(numberText(value, decimals, locale, unit).replaceAll('\u00a0', ' '), text));

for (const [km, unit, text] of [
  [12.4, 'km', '12.400'],
  ['12.4', 'feet', '40,682.4'],
  [undefined, 'm', '--'],
  ['long', 'm', '--'],
] as const)
  test(`writes a length of ${km} km in ${unit} as ${text}`, () => assert.equal(lengthText(km, unit, 'en'), text));

test('a wavelength is never grouped, also where a document has its text', () => {
  const texts = [1550, '1550', undefined].map((nm) => wavelengthText(nm, 'de'));
  assert.deepEqual(texts, ['1550,00', '1550,00', '--']);
});
