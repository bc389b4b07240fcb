import type { JobType, WorkOrderDocument } from '#bridge/jobs';
import { toDate } from '#kit/dates/calendar';
import { isRecord, recordsOf } from '#kit/values/is-record';
import type { AttachmentDraft, Attachments, Stored } from '../store/documents.ts';

/** What lists show of a job or template; its work order stands beside it, as the attachment `content`. */
export interface StoredJob extends Stored {
  type: JobType;
  name: string;
  modified: string;
  template?: string;
  instruments: readonly string[];
  _attachments?: Attachments;
}

/** Work orders come from files of others: what is not as it should be counts as missing. */
export function contentParts(content: WorkOrderDocument) {
  const [order] = recordsOf(content.cdm);
  const { typeName } = isRecord(order?.['workflow']) ? order['workflow'] : {};
  const instruments = recordsOf(order?.['tests'])
    .flatMap(({ deployableTo }) => recordsOf(deployableTo))
    .flatMap(({ assetType }) => (typeof assetType === 'string' ? assetType : []));
  const data = new TextEncoder().encode(JSON.stringify(content));
  return {
    template: typeof typeName === 'string' ? typeName : undefined,
    instruments: [...new Set(instruments)],
    _attachments: { content: { content_type: 'application/json', data } satisfies AttachmentDraft },
  };
}

/** The digits of the user's clock in the form of a UTC time, as work orders have it. */
export const changeStamp = () => toDate(new Date(), false, true)?.toISOString() ?? '';
