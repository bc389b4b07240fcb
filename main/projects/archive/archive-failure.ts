const words: Readonly<Record<string, string>> = {
  ENOSPC: 'The disk is full.',
  EDQUOT: 'The disk is full.',
  EACCES: "The folder can't be written to.",
  EPERM: "The folder can't be written to.",
  EROFS: "The folder can't be written to.",
  ENOENT: 'The folder or file does not exist.',
};

/** What the user reads when the disk refuses; other failures in their own words. */
export function archiveFailure(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const { code } = error as Error & { code?: unknown };
  return (typeof code === 'string' && words[code]) || error.message;
}
