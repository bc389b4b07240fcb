/** Formats bytes as "00 0A FF". */
export const hexText = (bytes: readonly number[]): string =>
  bytes.map((byte) => byte.toString(16).toUpperCase().padStart(2, '0')).join(' ');

/** Returns whether the configuration asks for decimal identifiers. Every other word means hexadecimal. */
export const isDecFormat = (format?: string): boolean => /^dec(imal)?$/i.test(format ?? '');

/** Formats the identifier of an OLT: "10 0 255" or "0A 00 FF". */
export function formatOltId(bytes: readonly number[] | null | undefined, format?: string): string {
  return isDecFormat(format) ? (bytes ?? []).join(' ') : hexText(bytes ?? []);
}

export const oltIdLabel = (format?: string) => `OLT-ID (${isDecFormat(format) ? 'dec' : 'hex'})`;
