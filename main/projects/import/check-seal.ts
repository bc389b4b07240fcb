import type { CDM } from '#cdm';
import { computeCdmCheckSum } from '#tracelet';

export interface LogLine {
  level: 'info' | 'warn';
  text: string;
}

/** Compares a document with the checksum of its export. The result goes to the log; nothing is refused. */
export function validateImportedCdmCheckSum(cdm: CDM, fileName: string): LogLine | undefined {
  const type = cdm.tests?.[0]?.type;
  if (type !== 'OTDR' && type !== 'ravlin') return undefined;
  const note = (level: LogLine['level'], outcome: string) => ({ level, text: `[checksum] ${fileName} ${outcome}` });
  if (!cdm.checkSum) return note('info', 'no checkSum present — importing without verification');
  try {
    if (computeCdmCheckSum(cdm) === cdm.checkSum) return note('info', 'checkSum OK');
    return note('warn', 'checkSum does not match: the file may be tampered with or corrupted — importing anyway');
  } catch (error) {
    return note('warn', `checkSum verification errored: ${String(error)} — importing anyway`);
  }
}
