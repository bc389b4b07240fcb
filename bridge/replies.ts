/** The reply of every store to a successful write. */
export interface WriteRecord {
  ok: true;
  id: string;
  rev: string;
}

/** An expected refusal. Status 404: the document doesn't exist. Status 409: it was changed meanwhile. */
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
