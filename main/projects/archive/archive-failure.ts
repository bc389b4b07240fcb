const words: Readonly<Record<string, string>> = {
  ENOSPC: 'The disk is full.',
  EDQUOT: 'The disk is full.',
  EACCES: 'The folder is write-protected.',
  EPERM: 'The folder is write-protected.',
  EROFS: 'The folder is write-protected.',
  ENOENT: 'The folder or file does not exist.',
};

/** Ends an export or import; the user reads why, in his language. */
export const refusal = (message: string) => new Error(message);

/** What the user reads when the disk refuses; other failures in their own words. */
export function archiveFailure(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const { code } = error as Error & { code?: unknown };
  return (typeof code === 'string' && words[code]) || error.message;
}
