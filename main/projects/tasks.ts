import type { CDM } from '#cdm';
import { fileNameOf } from '#kit/files/file-name';
import { measureHollowCore } from '../hollow-core/measure-hollow-core.ts';
import { type MergeFailure, mergeHollowCore } from '../hollow-core/merge-hollow-core.ts';
import { moving } from '../work/worker.ts';
import { type Preparation, prepareResult, readDocument } from './import/prepare-result.ts';
import { readResultFile } from './import/read-result-file.ts';
import { refreshLinkLoss } from './reparse/link-loss.ts';
import { editStored } from './results/edit-result.ts';
import { normalizeDocument } from './results/migrate.ts';
import { type StoredParts, storedParts } from './results/stored-parts.ts';

/**
 * Functions that run in threads. Their arguments and results have to be values that can be copied, so documents are
 * passed as the bytes that are stored.
 */
export const tasks = {
  prepareResult,
  prepareFile,
  prepareLossProfile,
  measureStored: (json: Uint8Array) => measureHollowCore(parse(json)),
  rebuildDocument,
  editStored,
  refreshLinkLoss,
};
export type ProjectTasks = typeof tasks;

function prepareFile(path: string, sealKey?: string, name = fileNameOf(path)): Preparation {
  const read = readResultFile(path);
  if ('problem' in read) return { ok: false, reason: 'unreadable', message: read.problem, detail: read.detail };
  const prepared = prepareResult({ name, content: read.content, sealKey });
  if (!prepared.ok) return prepared;
  const { json, source } = prepared.result;
  return moving(prepared, source ? [json, source.data] : [json]);
}

type Rebuilt = { ok: true; parts: StoredParts } | { ok: false; problem: string };

/** Reads a stored source file again with the reader of this version. */
function rebuildDocument(name: string, source: Uint8Array, sealKey?: string): Rebuilt {
  const read = readDocument(name, source, sealKey);
  if ('problem' in read) return { ok: false, problem: read.problem };
  const problem = normalizeDocument(read.cdm);
  return problem === undefined ? { ok: true, parts: storedParts(read.cdm) } : { ok: false, problem };
}

function prepareLossProfile(one: Uint8Array, other: Uint8Array, testTime: string): Preparation | MergeFailure {
  const merged = mergeHollowCore(parse(one), parse(other), testTime);
  return 'problem' in merged ? merged : prepareResult({ name: `${merged.tests[0].description}.json`, content: merged });
}

const parse = (json: Uint8Array): CDM => JSON.parse(new TextDecoder().decode(json));
