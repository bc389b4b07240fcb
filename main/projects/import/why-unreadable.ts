const reasons: Readonly<Record<string, string>> = {
  EBUSY: 'Another program has the file open.',
  EACCES: 'You are not allowed to read the file.',
  EPERM: 'You are not allowed to read the file.',
  ENOENT: 'The file is no longer there.',
  EISDIR: 'This is a folder.',
  EIO: 'The disk or card could not be read.',
};

/** Why the system would not read a file, in words where the user can do something about it. */
export const whyUnreadable = (error: unknown): string =>
  reasons[(error as NodeJS.ErrnoException).code ?? ''] ?? 'The file could not be read.';
