import type { ResultDocument, WriteReply } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { ProjectContext } from '../context.ts';
import { jsonAttachment, type StoredParts } from './stored-parts.ts';

/** Replaces a result's document whole. The fields beside it, such as the user's own label, stay as they are by now. */
export function replaceDocument(
  { store }: Pick<ProjectContext, 'store'>,
  id: string,
  { json, derived }: StoredParts,
  fields: Partial<ResultDocument> = {},
): Promise<WriteReply> {
  return store.write((transaction) => {
    const result = transaction.get<ResultDocument>(id);
    if (isRefused(result)) return result;
    return transaction.put({ ...result, ...fields, _attachments: { json: jsonAttachment(json) }, _derived: derived });
  });
}
