import type { WriteReply } from '#bridge/replies';
import { cut } from '#kit/work/in-slices';
import type { Durability } from '../../store/documents.ts';
import type { ProjectStore, ProjectTransaction } from '../context.ts';

/** After removing this many documents, other work gets its turn. Documents with long attachments take a while. */
const DOCUMENTS_PER_SLICE = 25;

export interface Removal {
  id: string;
  /** When given, the document is only removed if it still has this revision. */
  rev?: string;
}

/** Removes documents. Returns a reply for each in the order given; a refused one doesn't stop the others. */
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
