import type { CDM } from '#cdm';
import type { AttachmentDraft } from '../../store/documents.ts';
import { gridValues } from '../grid/grid-values.ts';

/** A result document as it is stored: its JSON text, and the values that the grid shows of it. */
export interface StoredParts {
  json: Uint8Array<ArrayBuffer>;
  derived: string;
}

/** Every change of a result document passes through this function, so that the grid's values always match it. */
export function storedParts(cdm: CDM, text = JSON.stringify(cdm)): StoredParts {
  return { json: new TextEncoder().encode(text), derived: JSON.stringify(gridValues(cdm)) };
}

export const jsonAttachment = (data: Uint8Array): AttachmentDraft => ({ content_type: 'application/json', data });
