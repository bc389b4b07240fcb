import type { CDM } from '#cdm';
import { createHash } from 'node:crypto';

/** The seal over everything else in a document: SHA-256 of its JSON without `checkSum`, as hexadecimal digits. */
export function computeCdmCheckSum(cdm: CDM): string {
  const body = JSON.stringify({ ...cdm, checkSum: undefined });
  return createHash('sha256').update(body).digest('hex');
}
