import { InjectionToken } from '@angular/core';
import type { ProtectedFile } from './open-protected.ts';

/** Answers what a password opens, and nothing when it doesn't. */
export type OpenProtected = (file: ProtectedFile, password: string) => Promise<string | undefined>;

/** In a worker, as a container may take seconds. */
const openInWorker: OpenProtected = (file, password) => {
  const worker = new Worker(new URL('./open-protected.worker', import.meta.url), { type: 'module' });
  const opened = new Promise<string | undefined>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<string | undefined>) => resolve(data);
    worker.onerror = ({ message }) => reject(new Error(message));
  });
  worker.postMessage([file, password]);
  return opened.finally(() => worker.terminate());
};
export const OpenProtected = new InjectionToken<OpenProtected>('OpenProtected', { factory: () => openInWorker });
