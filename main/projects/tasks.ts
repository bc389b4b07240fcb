import type { CDM } from '#cdm';
import { measureHollowCore } from '../hollow-core/measure-hollow-core.ts';
import { type MergeFailure, mergeHollowCore } from '../hollow-core/merge-hollow-core.ts';
import { moving } from '../work/worker.ts';
import { type Preparation, prepareResult } from './import/prepare-result.ts';
import { readResultFile } from './import/read-result-file.ts';
import { rebuildDocument } from './reparse/rebuild-document.ts';
import { refreshLinkLoss } from './reparse/link-loss.ts';
import { fileNameOf } from './results/file-name.ts';

/**
 * What runs beside the host's event loop: plain functions over values that can be copied. Documents come and go as the
 * bytes that are stored.
 */
export const tasks = {
  prepareResult,
  prepareFile,
  prepareLossProfile,
  measureStored: (json: Uint8Array) => measureHollowCore(parse(json)),
  rebuildDocument,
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

function prepareLossProfile(one: Uint8Array, other: Uint8Array, testTime: string): Preparation | MergeFailure {
  const merged = mergeHollowCore(parse(one), parse(other), testTime);
  return 'problem' in merged ? merged : prepareResult({ name: `${merged.tests[0].description}.json`, content: merged });
}

const parse = (json: Uint8Array): CDM => JSON.parse(new TextDecoder().decode(json));
