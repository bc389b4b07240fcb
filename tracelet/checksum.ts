import type { CDM } from '#cdm';
import { createHash } from 'node:crypto';

/** Returns the checksum of a document: the SHA-256 of its JSON without `checkSum`, in hexadecimal digits. */
export function computeCdmCheckSum(cdm: CDM): string {
  const body = JSON.stringify({ ...cdm, checkSum: undefined });
  return createHash('sha256').update(body).digest('hex');
}
