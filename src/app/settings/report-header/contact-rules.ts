import { parsePhoneNumberFromString } from 'libphonenumber-js/max';
import { dialCodeOf } from './countries.ts';

/** The choice for countries that aren't in the list. Their phone numbers must begin with a calling code. */
const OTHER_COUNTRY = 'OTHER';

/** Whether a phone number is valid in its country. Any text is accepted while no country is chosen. */
export function isPhoneNumber(phone: string, country: string): boolean {
  if (!phone || !country) return true;
  const isOther = country === OTHER_COUNTRY;
  const isWellWritten =
    !/^[\s-]|[\s-]$| {2}|--|\(\s*\)|\([^\d)]+\)/.test(phone) &&
    phone.split('(').length === phone.split(')').length &&
    (isOther ? /^\+?[\d\s()-]*$/ : /^[\d\s()-]*$/).test(phone);
  if (!isWellWritten) return false;
  const digits = phone.replace(/[\s()-]/g, '');
  if (isOther) return /^\+\d+$/.test(digits) && parsePhoneNumberFromString(digits)?.isValid() === true;
  const number = parsePhoneNumberFromString(dialCodeOf(country) + digits);
  return number?.isValid() === true && number.country === country; // two countries may share a calling code
}

/** Whether a character can be typed, or a text pasted, into the field that contains `phone`. */
export function canEnterPhone(entered: string, country: string, phone: string, isPasted: boolean): boolean {
  if (isPasted && !country) return true;
  if (country !== OTHER_COUNTRY) return /^[\d\s()-]+$/.test(entered);
  if (isPasted) return /^\+[\d\s()-]+$/.test(entered);
  return /^[\d\s()-]$/.test(entered) || (entered === '+' && !phone);
}

export const isPostalCode = (text: string): boolean => !text || /^[a-z\d\s-]{3,25}$/i.test(text);
