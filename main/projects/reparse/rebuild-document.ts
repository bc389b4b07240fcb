import { normalized, readDocument } from '../import/prepare-result.ts';
import { type StoredParts, storedParts } from '../results/stored-parts.ts';

export type Rebuilt = { ok: true; parts: StoredParts } | { ok: false; problem: string };

/** Reads a stored source file again, as today's reader understands it; its ending may be in capitals. */
export function rebuildDocument(name: string, source: Uint8Array, sealKey?: string): Rebuilt {
  const read = readDocument(name, source, sealKey);
  if ('problem' in read) return { ok: false, problem: read.problem };
  const problem = normalized(read.cdm);
  return problem === undefined ? { ok: true, parts: storedParts(read.cdm) } : { ok: false, problem };
}
