import { readFileSync } from 'node:fs';
import { parentPort } from 'node:worker_threads';
import { fileNameOf } from '../results/file-name.ts';
import { type Preparation, prepareResult, type SourceFile } from './prepare-result.ts';

/** A file by its path, or one that is at hand. */
export type PreparationTask = { path: string; sealKey?: string } | SourceFile;

function prepare(task: PreparationTask): Preparation {
  try {
    if (!('path' in task)) return prepareResult(task);
    const { path, sealKey } = task;
    return prepareResult({ name: fileNameOf(path), content: readFileSync(path), sealKey });
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    return { ok: false, reason: 'path' in task && isSystemError(error) ? 'unreadable' : 'damaged', message };
  }
}

const isSystemError = (error: unknown) => error instanceof Error && 'syscall' in error;

parentPort?.on('message', ({ id, task }: { id: number; task: PreparationTask }) => {
  const answer = prepare(task);
  parentPort?.postMessage({ id, answer }, answer.ok ? [answer.result.json.buffer] : []);
});
