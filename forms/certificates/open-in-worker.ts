import { InjectionToken } from '@angular/core';
import type { ProtectedFile } from './open-protected.ts';

/** Resolves to the text that the password opens, or to undefined when the password is wrong. */
export type OpenProtected = (file: ProtectedFile, password: string) => Promise<string | undefined>;

/** Runs in a worker, because opening a container may take seconds. */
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
