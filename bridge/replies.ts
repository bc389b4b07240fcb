/** What every store answers. */
export interface WriteRecord {
  ok: true;
  id: string;
  rev: string;
}

/** An expected refusal: 404 the document does not exist, 409 it was changed by somebody else meanwhile. */
export interface ErrorRecord {
  error: true;
  status: number;
  message: string;
  name?: string;
  reason?: string;
  id?: string;
}

export type WriteReply = WriteRecord | ErrorRecord;

export const isRefused = (reply: unknown): reply is ErrorRecord =>
  typeof reply === 'object' && reply !== null && (reply as { error?: unknown }).error === true;
