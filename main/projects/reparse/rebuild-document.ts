import type { CDM } from '#cdm';
import { instrumentFormat } from '#tracelet';
import { normalized } from '../import/prepare-result.ts';
import { type StoredParts, storedParts } from '../results/stored-parts.ts';

export type Rebuilt = { ok: true; parts: StoredParts } | { ok: false; problem: string };

/** Reads a stored source file again, as today's reader understands it; its ending may be in capitals. */
export function rebuildDocument(name: string, source: Uint8Array, sealKey?: string): Rebuilt {
  const { cdm, comment } = instrumentFormat(name)?.read(source, name, { sealKey }) ?? noReader;
  if (!cdm) return { ok: false, problem: comment };
  const problem = normalized(cdm);
  return problem === undefined ? { ok: true, parts: storedParts(cdm) } : { ok: false, problem };
}

const noReader: { cdm?: CDM; comment: string } = { comment: 'No instrument writes such files' };
