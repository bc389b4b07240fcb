/** What the page sends to call a member of a host object. */
export interface Call {
  id: number;
  object: string;
  member: string;
  args: readonly unknown[];
}

/**
 * What the host sends. A long message comes as a `parcel`, and a long list as a `list` of slices: the page fetches both
 * from `BRIDGE_PATH`.
 */
export type HostMessage =
  | { id: number; value: unknown }
  | { id: number; error: { message: string; code?: string } }
  | { id: number; list: string }
  | { event: string; payload: unknown }
  | { parcel: string };

/** Names of functions on `window`: the page calls the first one to send, the host the second one. */
export const CALL = 'lumatraceCall';
export const RECEIVE = 'lumatraceReceive';
/** Name of a map on `window` with files that the user has given to the page. The host looks up their paths there. */
export const FILES = 'lumatraceFiles';
/** Addresses that begin with this belong to the bridge. */
export const BRIDGE_PATH = '/bridge/';
