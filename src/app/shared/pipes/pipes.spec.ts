import { LOCALE_ID } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConvertToHexPipe } from './convert-to-hex.pipe.ts';
import { DistanceConvertionPipe } from './distance-convertion.pipe.ts';
import { ExactTimePipe } from './exact-time.pipe.ts';
import { highlight } from './highlight.pipe.ts';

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
  [12.4, 'm', 'km', '12,400.00'],
  [250, 'km', 'm', '0.250'],
  ['0.1', 'feet', undefined, '328.1'],
  [undefined, undefined, 'm', '--'],
  ['long', 'km', 'm', '--'],
])('shows the length %s in %s, given in %s, as %s', (length, units, inputUnit, shown) =>
  expect(TestBed.runInInjectionContext(() => new DistanceConvertionPipe()).transform(length, units, inputUnit)).toBe(
    shown,
  ),
);

it.each([
  ['en', '3/7/2024, 7:05:09\u00a0AM', '3/7/2024'],
  ['de', '7.3.2024, 07:05:09', '7.3.2024'],
])('writes times as %s does', (useValue, time, day) => {
  TestBed.configureTestingModule({ providers: [ExactTimePipe, { provide: LOCALE_ID, useValue }] });
  const pipe = TestBed.inject(ExactTimePipe);
  expect(['2024-03-07T07:05:09', '2024-03-07', 'soon'].map((text) => pipe.transform(text))).toEqual([
    time,
    day,
    'soon',
  ]);
});
