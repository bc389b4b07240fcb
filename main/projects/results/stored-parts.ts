import type { CDM } from '#cdm';
import type { AttachmentDraft } from '../../store/documents.ts';
import { gridValues } from '../grid/grid-values.ts';

/** What is written of a result document: its text, and the grid's values worked out from it. */
export interface StoredParts {
  json: Uint8Array<ArrayBuffer>;
  derived: string;
}

/** Any change of a result document is written through here, so that the grid's values always fit. */
export function storedParts(cdm: CDM, text = JSON.stringify(cdm)): StoredParts {
  return { json: new TextEncoder().encode(text), derived: JSON.stringify(gridValues(cdm)) };
}

export const jsonAttachment = (data: Uint8Array): AttachmentDraft => ({ content_type: 'application/json', data });
