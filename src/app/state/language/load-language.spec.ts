import { registerLocaleData } from '@angular/common';
import german from '@angular/common/locales/de';
import { matchSupportedLocaleId } from '#kit/text/match-locale';
import { describeLocale } from './app-locale.service.ts';
import { readTranslations } from './load-language.ts';

it('finds the language that fits best', () => {
  const supported = ['en', 'fr', 'de', 'es'];
  const cases: [string[], string | undefined][] = [
    [['DE'], 'de'],
    [['fr-CA'], 'fr'],
    [['de_DE'], undefined],
    [['it'], undefined],
    [['de-AT', 'fr'], 'fr'],
    [['en-US'], 'en'],
  ];
  for (const [wanted, found] of cases) expect(matchSupportedLocaleId(wanted, supported)).toBe(found);
});

it('reads both forms of translation files and leaves untranslated texts out', () => {
  expect(readTranslations({ a: 'Faser', b: '' })).toEqual({ a: 'Faser' });
  expect(readTranslations([{ term: 'a', source: 'Fiber', definition: 'Faser' }, { term: 'b' }])).toEqual({
    a: 'Faser',
  });
});

it('knows the names of days and months', () => {
  registerLocaleData(german);
  const { dayOfWeekNames, monthNames, is24Hour } = describeLocale('de');
  expect([dayOfWeekNames[0], monthNames[2], is24Hour]).toEqual(['Sonntag', 'März', true]);
  expect([describeLocale('en').is24Hour, describeLocale('en').amPm]).toEqual([false, ['AM', 'PM']]);
});
