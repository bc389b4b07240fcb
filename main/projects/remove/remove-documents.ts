import type { WriteReply } from '#bridge/db';
import type { ProjectStore } from '../context.ts';

/** Documents removed before other work gets its turn: their attachments lie in many pages. */
const SLICE = 25;

export interface Removal {
  id: string;
  /** Only this revision is to go; absent: whichever there is. */
  rev?: string;
}

/** Removes documents, each by itself, and answers for each in the order given. */
export async function removeDocuments(store: ProjectStore, removals: readonly Removal[]): Promise<WriteReply[]> {
  const replies: WriteReply[] = [];
  for (let at = 0; at < removals.length; at += SLICE) {
    const slice = removals.slice(at, at + SLICE);
    replies.push(...(await store.write((transaction) => slice.map(({ id, rev }) => transaction.remove(id, rev)))));
  }
  return replies;
}
