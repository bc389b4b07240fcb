type Field = 'year' | 'month' | 'day';

const parts = (locale: string) =>
  new Intl.DateTimeFormat(locale, { year: 'numeric', month: '2-digit', day: '2-digit' }).formatToParts();
const tokens: Readonly<Record<string, string>> = { year: 'yyyy', month: 'MM', day: 'dd' };

/** How a date is typed in that language: "dd.MM.yyyy" in German. */
export const datePattern = (locale: string): string =>
  parts(locale)
    .map(({ type, value }) => tokens[type] ?? value)
    .join('');

/** Local midnight of a day typed in the order of that language; years of two digits lie between 1950 and 2049. */
export function readTypedDate(text: string, locale: string): Date | undefined {
  const numbers = text.match(/\d+/g)?.map(Number) ?? [];
  const order = parts(locale).flatMap(({ type }) => (type in tokens ? (type as Field) : []));
  const valueOf = (field: Field) => numbers[order.indexOf(field)];
  const [year, month, day] = [valueOf('year'), valueOf('month'), valueOf('day')];
  if (year === undefined || month === undefined || day === undefined) return undefined;
  const date = new Date(year + (year < 50 ? 2000 : year < 100 ? 1900 : 0), month - 1, day);
  return Number.isNaN(date.getTime()) ? undefined : date;
}
