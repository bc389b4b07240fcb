import type { ResultDocument, WriteReply } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { ancestorsOf, type ProjectContext } from '../context.ts';
import { jsonAttachment, type StoredParts } from './stored-parts.ts';

/** Replaces a result's document whole. The fields beside it, such as the user's own label, stay as they are by now. */
export async function replaceDocument(
  { store, cache }: Pick<ProjectContext, 'store' | 'cache'>,
  id: string,
  { json, derived }: StoredParts,
  fields: Partial<ResultDocument> = {},
): Promise<WriteReply> {
  const { reply, ancestors } = await store.write((transaction) => {
    const result = transaction.get<ResultDocument>(id);
    if (isRefused(result)) return { reply: result, ancestors: [] };
    const _attachments = { json: jsonAttachment(json) };
    const reply = transaction.put({ ...result, ...fields, _attachments, _derived: derived });
    return { reply, ancestors: ancestorsOf(result) };
  });
  for (const ancestor of ancestors) cache.invalidate(ancestor);
  return reply;
}
