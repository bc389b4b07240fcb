import { formatOltId, oltIdLabel } from './olt-id.ts';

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
