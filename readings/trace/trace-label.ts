import { formatBiDiDirection, type OtdrMeasurement } from '#cdm';

/**
 * One spelling for the many of a direction: "A->B", "B->A", "A<>B", "BiDi". Any other text is shown as it stands, where
 * `normalizeDir` of `cdm` finds no direction.
 */
export function normalizeDirection(direction: string): string {
  return direction
    .replace(/^BA_REV$/, 'B->A') // beside a loss profile
    .replace(/→|\u00e2\u0086\u0092/g, '->') // the second is the arrow's UTF-8, read byte by byte
    .replace(/←|\u00e2\u0086\u0090/g, '<-')
    .replace(/B\s*[^ -~]+\s*A/g, 'B->A')
    .replace(/A\s*[^ -~]+\s*B/g, 'A->B')
    .replace(/(\w+)\s*<-\s*(\w+)/g, '$2->$1')
    .replace(/(\w+)\s*<(?!>)\s*(\w+)/g, '$2>$1');
}

/** "BiDi" for a loss profile, whose settings are those of one of its two one-way tests. */
export const traceDirection = ({ raw, settings }: OtdrMeasurement): string =>
  normalizeDirection(raw?.direction ?? settings?.fiber?.testDirection ?? '');

/** In English; `translateLabel` says it in the user's words. */
export function traceLabel(wavelengthNm: number | undefined, direction = ''): string {
  return `${wavelengthNm ?? ''}nm ${formatBiDiDirection(normalizeDirection(direction), true)}`;
}

export const translateLabel = (label: string, translate: (text: string) => string): string =>
  label.replace('Loss Profile', translate);
