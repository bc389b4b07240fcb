import { formatOltId, oltIdLabel } from './olt-id.ts';
import { toKilometres } from './to-kilometres.ts';

it.each([
  [1500, 'm', 1.5],
  [1000, 'ft', 0.3048],
  [1000, 'FT', 1],
  [1000, undefined, 1],
])('takes %s %s as %s km', (length, unit, km) => expect(toKilometres(length, unit)).toBeCloseTo(km, 10));

it('takes a missing length as no number', () => expect(toKilometres(undefined, 'm')).toBeNaN());

it.each([
  ['Decimal', '10 0 255', 'OLT-ID (dec)'],
  ['DEC', '10 0 255', 'OLT-ID (dec)'],
  ['hex', '0A 00 FF', 'OLT-ID (hex)'],
  [undefined, '0A 00 FF', 'OLT-ID (hex)'],
])('writes an OLT-ID in the format %s', (format, text, label) => {
  expect(formatOltId([10, 0, 255], format)).toBe(text);
  expect(oltIdLabel(format)).toBe(label);
  expect(formatOltId(undefined, format)).toBe('');
});
