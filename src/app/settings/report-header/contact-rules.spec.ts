import { canEnterPhone, isPhoneNumber, isPostalCode } from './contact-rules.ts';
import { countries } from './countries.ts';

it.each([
  ['', 'DE', true],
  ['anything', '', true],
  ['(030) 2345-6789', 'DE', true],
  ['030  23456789', 'DE', false],
  ['(030 23456789', 'DE', false],
  ['() 030 23456789', 'DE', false],
  ['030 2345 ext', 'DE', false],
  ['+49 30 23456789', 'DE', false],
  ['212 555 0123', 'CA', false], // a number of the United States
  ['212 555 0123', 'US', true],
  ['+33 1 42 68 53 00', 'OTHER', true],
  ['01 42 68 53 00', 'OTHER', false],
  ['123', 'US', false],
])('phone %j in %j: %s', (phone, country, isValid) => expect(isPhoneNumber(phone, country)).toBe(isValid));

it('accepts only characters of phone numbers in the field', () => {
  expect(canEnterPhone('x', 'DE', '', false)).toBe(false);
  expect(canEnterPhone('+', 'DE', '', false)).toBe(false);
  expect([canEnterPhone('+', 'OTHER', '', false), canEnterPhone('+', 'OTHER', '4', false)]).toEqual([true, false]);
  expect([canEnterPhone('a b', '', '', true), canEnterPhone('030 1', 'OTHER', '', true)]).toEqual([true, false]);
});

it('knows postal codes, and the calling code of every country', () => {
  expect(['', '123', 'SW1A 1AA', '12', '1234_5'].map(isPostalCode)).toEqual([true, true, true, false, false]);
  expect(countries).toHaveLength(71);
  expect(countries.filter(({ dialCode }) => !/^\+\d{1,3}$/.test(dialCode))).toEqual([]);
});
