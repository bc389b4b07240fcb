import type { CDM } from '#cdm';
import { computeCdmCheckSum } from '#tracelet';

/** Compares a document with the seal it was exported with. It tells, but never refuses. */
export function validateImportedCdmCheckSum(cdm: CDM, fileName: string): string | undefined {
  const type = cdm.tests?.[0]?.type;
  if (type !== 'OTDR' && type !== 'ravlin') return undefined;
  return `[checksum] ${fileName} ${outcome(cdm)}`;
}

function outcome(cdm: CDM): string {
  if (!cdm.checkSum) return 'no checkSum present — importing without verification';
  try {
    if (computeCdmCheckSum(cdm) === cdm.checkSum) return 'checkSum OK';
    return 'checkSum does not match: the file may be tampered with or corrupted — importing anyway';
  } catch (error) {
    return `checkSum verification errored: ${String(error)} — importing anyway`;
  }
}
