import type { WriteReply } from '#bridge/db';
import { cut } from '#kit/work/in-slices';
import type { Durability } from '../../store/documents.ts';
import type { ProjectStore, ProjectTransaction } from '../context.ts';

/** Documents removed before other work gets its turn: their attachments lie in many pages. */
const DOCUMENTS_PER_SLICE = 25;

export interface Removal {
  id: string;
  /** Only this revision is to go; absent: whichever there is. */
  rev?: string;
}

/** Removes documents, each by itself, and answers for each in the order given. */
export async function removeDocuments(
  store: ProjectStore,
  removals: readonly Removal[],
  durability?: Durability,
): Promise<WriteReply[]> {
  const replies: WriteReply[] = [];
  for (const slice of cut(removals, DOCUMENTS_PER_SLICE)) {
    const remove = (transaction: ProjectTransaction) => slice.map(({ id, rev }) => transaction.remove(id, rev));
    replies.push(...(await store.write(remove, durability)));
  }
  return replies;
}
