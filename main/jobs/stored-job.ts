import type { JobType, WorkOrderDocument } from '#bridge/jobs';
import { toDate } from '#kit/dates/calendar';
import { isRecord, recordsOf } from '#kit/values/is-record';
import type { AttachmentDraft, Attachments, Stored } from '../store/documents.ts';

/** The fields of a job or template that lists show. Its work order is the attachment `content`. */
export interface StoredJob extends Stored {
  type: JobType;
  name: string;
  modified: string;
  template?: string;
  instruments: readonly string[];
  _attachments?: Attachments;
}

/** Returns the fields that depend on the work order. It can come from another program, so wrong values are ignored. */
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

/** Returns the user's local time, but with the "Z" of a UTC time, as work orders write it. */
export const changeStamp = () => toDate(new Date(), false, true)?.toISOString() ?? '';
