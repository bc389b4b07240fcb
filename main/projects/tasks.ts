import { readFileSync } from 'node:fs';
import { hollowCoreTasks } from '../hollow-core/tasks.ts';
import { type Preparation, prepareResult } from './import/prepare-result.ts';
import { whyUnreadable } from './import/why-unreadable.ts';
import { rebuildDocument } from './reparse/rebuild-document.ts';
import { refreshLinkLoss } from './reparse/link-loss.ts';
import { fileNameOf } from './results/file-name.ts';

/** What runs beside the host's event loop: plain functions over values that can be copied. */
export const tasks = { prepareResult, prepareFile, rebuildDocument, refreshLinkLoss, ...hollowCoreTasks };
export type ProjectTasks = typeof tasks;

function prepareFile(path: string, sealKey?: string): Preparation {
  let content: Uint8Array;
  try {
    content = readFileSync(path);
  } catch (error) {
    return { ok: false, reason: 'unreadable', message: whyUnreadable(error), detail: String(error) };
  }
  return prepareResult({ name: fileNameOf(path), content, sealKey });
}
