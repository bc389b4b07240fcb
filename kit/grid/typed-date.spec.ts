import { dateString } from '../dates/date-texts.ts';
import { datePattern, readTypedDate } from './typed-date.ts';

it('reads dates in the order of the language', () => {
  const cases = [
    ['7/14/26', 'en-US', '2026-07-14'],
    ['7/14/1926', 'en-US', '1926-07-14'],
    ['14.07.50', 'de', '1950-07-14'],
    ['14/07/2026', 'fr', '2026-07-14'],
    ['31/02/2026', 'es', '2026-03-03'],
    ['7/14', 'en-US', undefined],
    ['soon', 'en-US', undefined],
  ] as const;
  for (const [text, locale, day] of cases) expect(dateString(readTypedDate(text, locale)), text).toBe(day);
  expect(['en-US', 'de', 'fr'].map(datePattern)).toEqual(['MM/dd/yyyy', 'dd.MM.yyyy', 'dd/MM/yyyy']);
});
