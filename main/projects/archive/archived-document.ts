import type { FolderDocument, ProjectDocument, ResultDocument } from '#bridge/db';
import { release } from '../../work/release.ts';
import { dropMethods } from '../import/drop-methods.ts';

export type TreeDocument = ProjectDocument | FolderDocument | ResultDocument;

type Inline<Document> = Document extends unknown
  ? Omit<Document, '_attachments'> & {
      _attachments?: Readonly<Record<string, { content_type: string; data?: string }>>;
    }
  : never;
/** A document as an archive holds it: attachments inline, as base64. */
export type ArchivedDocument = Inline<TreeDocument>;

const types: readonly unknown[] = ['project', 'folder', 'result'];
export const isTreeDocument = ({ type }: { type?: unknown }) => types.includes(type);

/** A document as JSON text, in parts: the engine takes far longer for one long string. */
export function archivedText(document: TreeDocument): Buffer[] {
  const { _attachments = {}, ...fields } = document as ResultDocument;
  const parts = [Buffer.from(JSON.stringify(fields).slice(0, -1))];
  let before = ',"_attachments":{';
  for (const [name, { content_type, length, data }] of Object.entries(_attachments)) {
    if (!data) continue;
    const facts = JSON.stringify({ [name]: { content_type, length, data: '' } }).slice(1, -3);
    const bytes = Buffer.from(data.buffer, data.byteOffset, data.length);
    parts.push(Buffer.from(before + facts), Buffer.from(bytes.toString('base64'), 'latin1'), Buffer.from('"}'));
    release(data);
    before = ',';
  }
  return [...parts, Buffer.from(before === ',' ? '}}' : '}')];
}

/** Nothing for a record that is no part of a project's tree. */
export function readArchived(text: Uint8Array): ArchivedDocument | undefined {
  const record = JSON.parse(new TextDecoder().decode(text)) as ArchivedDocument;
  dropMethods(record);
  return typeof record._id === 'string' && isTreeDocument(record) ? record : undefined;
}
