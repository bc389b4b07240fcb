import type { CloudFailure } from '#bridge/cloud';

const textsByStatus: Readonly<Record<number, string>> = {
  0: $localize`network unavailable`,
  401: $localize`not authorized`,
  403: $localize`access denied`,
  404: $localize`file not found`,
  429: $localize`rate limited`,
};
const textsByReason = {
  notSignedIn: $localize`not logged in`,
  noServer: $localize`the address has to begin with https://`,
  unexpectedAnswer: $localize`unexpected answer`,
  noContent: $localize`file is empty`,
  tooLarge: $localize`the answer is too large`,
} satisfies Record<Extract<CloudFailure, { reason: string }>['reason'], string>;

/** Returns in a few words why a request to the cloud service has failed. */
export function extractErrorMessage(failure: CloudFailure): string {
  if ('reason' in failure) return textsByReason[failure.reason];
  const { status } = failure;
  return textsByStatus[status] ?? (status >= 500 ? $localize`server error` + ` (${status})` : `HTTP ${status}`);
}
