import { ConvertToHexPipe } from './convert-to-hex.pipe.ts';
import { DistanceConvertionPipe } from './distance-convertion.pipe.ts';
import { highlight } from './highlight.ts';

it.each([
  ['xA.By', 'a.b', 'x<mark>A.B</mark>y'],
  ['axb', 'a.b', 'axb'],
  ['aaaa', 'aa', '<mark>aa</mark><mark>aa</mark>'],
  ['<b>1 & 2</b>', '&', '&lt;b&gt;1 <mark>&amp;</mark> 2&lt;/b&gt;'],
  ['<img onerror=x>', '', '&lt;img onerror=x&gt;'],
])('in %s the search %s gives %s', (value, search, markup) => expect(highlight(value, search)).toBe(markup));

it('writes bytes as hexadecimal pairs', () => {
  expect(new ConvertToHexPipe().transform([0, 10, 255, 256])).toBe('00 0A FF 100');
  expect(new ConvertToHexPipe().transform(undefined)).toBe('');
});

it.each([
  [0.25, 'm', 'km', '250.00'],
  [250, 'km', 'm', '0.250'],
  ['0.1', 'feet', undefined, '328.1'],
  [undefined, undefined, 'm', '--'],
  ['long', 'km', 'm', '--'],
])('shows the length %s in %s, given in %s, as %s', (length, units, inputUnit, shown) =>
  expect(new DistanceConvertionPipe().transform(length, units, inputUnit)).toBe(shown),
);
