/** Characters that names of new projects and folders can't have. */
export const FORBIDDEN_IN_NEW_NAMES = '\\/#%&{}*<>.?';
/** Names of profiles, and changed names of projects and folders, can't have an exclamation mark either. */
export const FORBIDDEN_IN_NAMES = `${FORBIDDEN_IN_NEW_NAMES}!`;

/** Returns a message with all forbidden characters when the name has one of them. */
export function forbiddenProblem(name: string, forbidden: string): string | undefined {
  if (![...name].some((character) => forbidden.includes(character))) return undefined;
  return $localize`These characters are not allowed: ${[...forbidden].join(' ')}:characters:`;
}
