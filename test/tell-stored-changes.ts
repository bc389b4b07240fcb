import type { StoredChanges } from '#bridge/db';
import { RECEIVE } from '#bridge/messages';
import { pack } from '#bridge/values';

const noChanges: StoredChanges = { tree: false, nodes: [], results: [], settings: false };

/** Tells the screens what was written. The host does the same before it replies to the call that has written it. */
export async function tellStoredChanges(changes: Partial<StoredChanges>): Promise<void> {
  const page = globalThis as unknown as Record<typeof RECEIVE, (line: string) => void>;
  page[RECEIVE](pack({ event: 'stored-changes', payload: { ...noChanges, ...changes } }).line);
  await new Promise((resolve) => setTimeout(resolve));
}
