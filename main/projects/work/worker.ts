import { parentPort } from 'node:worker_threads';
import { tasks, type Tasks } from './tasks.ts';

export interface Request {
  id: number;
  task: keyof Tasks;
  parameters: readonly unknown[];
}
export type Reply = { id: number; answer: unknown } | { id: number; error: unknown };

parentPort?.on('message', ({ id, task, parameters }: Request) => {
  try {
    const run = tasks[task] as (...parameters: readonly unknown[]) => unknown;
    parentPort?.postMessage({ id, answer: run(...parameters) } satisfies Reply);
  } catch (error) {
    parentPort?.postMessage({ id, error } satisfies Reply);
  }
});
