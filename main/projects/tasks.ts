import { hollowCoreTasks } from '../hollow-core/tasks.ts';
import { moving } from '../work/worker.ts';
import { type Preparation, prepareResult } from './import/prepare-result.ts';
import { readResultFile } from './import/read-result-file.ts';
import { rebuildDocument } from './reparse/rebuild-document.ts';
import { refreshLinkLoss } from './reparse/link-loss.ts';
import { fileNameOf } from './results/file-name.ts';

/** What runs beside the host's event loop: plain functions over values that can be copied. */
export const tasks = { prepareResult, prepareFile, rebuildDocument, refreshLinkLoss, ...hollowCoreTasks };
export type ProjectTasks = typeof tasks;

function prepareFile(path: string, sealKey?: string, name = fileNameOf(path)): Preparation {
  const read = readResultFile(path);
  if ('problem' in read) return { ok: false, reason: 'unreadable', message: read.problem, detail: read.detail };
  const prepared = prepareResult({ name, content: read.content, sealKey });
  if (!prepared.ok) return prepared;
  const { json, source } = prepared.result;
  return moving(prepared, source ? [json, source.data] : [json]);
}
