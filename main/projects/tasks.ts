import { hollowCoreTasks } from '../hollow-core/tasks.ts';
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
  return prepareResult({ name, content: read.content, sealKey });
}
