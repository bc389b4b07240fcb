const words: Readonly<Record<string, string>> = {
  ENOSPC: 'The disk is full.',
  EDQUOT: 'The disk is full.',
  EACCES: 'The folder is write-protected.',
  EPERM: 'The folder is write-protected.',
  EROFS: 'The folder is write-protected.',
  ENOENT: 'The folder or file does not exist.',
  ENAMETOOLONG: 'The name is too long.',
  ERR_WORKER_OUT_OF_MEMORY: 'There is not enough memory.',
  ERR_BUFFER_TOO_LARGE: 'The archive holds a result that takes more than 500 MB of memory.',
};

/** What readers of archives raise on bytes that make no sense. */
const isOfDamage = ({ name, code }: Error & { code?: unknown }) =>
  /^(Syntax|Range|Type)Error$/.test(name) || /^(Z|ERR)_/.test(String(code));

/** What the user reads when the disk refuses or an archive is damaged; other failures in their own words. */
export function archiveFailure(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const { code } = error as Error & { code?: unknown };
  if (typeof code === 'string' && words[code]) return words[code];
  return isOfDamage(error) ? 'The archive is damaged.' : error.message;
}
