/** What the page sends: the arguments of one call. */
export interface Call {
  id: number;
  object: string;
  member: string;
  args: readonly unknown[];
}

/** What the host sends. The page fetches a parcel from /bridge/<parcel>: a whole message, or the slices of a list. */
export type HostMessage =
  | { id: number; value: unknown }
  | { id: number; error: { message: string; code?: string } }
  | { id: number; list: string }
  | { event: string; payload: unknown }
  | { parcel: string };

/** The names under which the two ends meet in the page. */
export const CALL = 'lumatraceCall';
export const RECEIVE = 'lumatraceReceive';
/** Files that the user gave to the page, by number, so that the host can look up their paths. */
export const FILES = 'lumatraceFiles';
/** Addresses below it belong to the bridge. */
export const BRIDGE_PATH = '/bridge/';
