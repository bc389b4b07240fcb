import { formatBiDiDirection, type OtdrMeasurement } from '#cdm';

/**
 * Returns a direction as "A->B", "B->A", "A<>B" or "BiDi", however the document spells it. Any other text stays as it
 * is, since it is shown to the user; `normalizeDir` of `cdm` would return no direction for it.
 */
export function normalizeDirection(direction: string): string {
  return direction
    .replace(/^BA_REV$/, 'B->A') // a trace from B that was reversed for a loss profile
    .replace(/→|\u00e2\u0086\u0092/g, '->') // the second form is the same arrow in UTF-8, wrongly read byte by byte
    .replace(/←|\u00e2\u0086\u0090/g, '<-')
    .replace(/B\s*[^ -~]+\s*A/g, 'B->A')
    .replace(/A\s*[^ -~]+\s*B/g, 'A->B')
    .replace(/(\w+)\s*<-\s*(\w+)/g, '$2->$1')
    .replace(/(\w+)\s*<(?!>)\s*(\w+)/g, '$2>$1');
}

/**
 * Returns the direction of a measured result. The direction in the settings only counts when the result itself has
 * none, because the settings of a loss profile come from one of the two one-way tests.
 */
export const traceDirection = ({ raw, settings }: OtdrMeasurement): string =>
  normalizeDirection(raw?.direction ?? settings?.fiber?.testDirection ?? '');

/** Returns a label such as "1550nm A->B". It is in English; `translateLabel` translates it. */
export function traceLabel(wavelengthNm: number | undefined, direction = ''): string {
  return `${wavelengthNm ?? ''}nm ${formatBiDiDirection(normalizeDirection(direction), true)}`;
}

export const translateLabel = (label: string, translate: (text: string) => string): string =>
  label.replace('Loss Profile', translate);
