import { isMainThread } from 'node:worker_threads';
import { COPIES, fitsInMemory } from './fits-in-memory.ts';

/** Threads share the host's memory. A process of its own ends when it takes more than `runApart` lets it have. */
export const isApart = isMainThread;
/** For one text that a thread reads. */
const MOST = 40 * 2 ** 20;
export const LONGEST_IN_THREAD = MOST / COPIES;

/** Throws in a thread for a JSON text that may need a process of its own. */
export function checkText(text: Uint8Array): void {
  if (!isApart && !fitsInMemory(text, MOST)) throw tooLarge();
}

/** The code that zlib gives to what unfolds to more than it may. */
const TOO_LARGE = 'ERR_BUFFER_TOO_LARGE';
export const tooLarge = () => Object.assign(new Error('Too large for the memory'), { code: TOO_LARGE });
export const isTooLarge = (error: unknown) => error instanceof Error && 'code' in error && error.code === TOO_LARGE;
