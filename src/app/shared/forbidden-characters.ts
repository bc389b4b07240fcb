/** Names of new projects and folders can't hold these. */
export const FORBIDDEN_IN_NEW_NAMES = '\\/#%&{}*<>.?';
/** Names of profiles, and changed names of projects and folders, can't hold an exclamation mark either. */
export const FORBIDDEN_IN_NAMES = `${FORBIDDEN_IN_NEW_NAMES}!`;

/** Returns a message that names the forbidden characters when the name holds one of them. */
export function forbiddenProblem(name: string, forbidden: string): string | undefined {
  if (![...name].some((character) => forbidden.includes(character))) return undefined;
  return $localize`These characters are not allowed: ${[...forbidden].join(' ')}:characters:`;
}
