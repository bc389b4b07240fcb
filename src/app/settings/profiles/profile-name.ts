import { FORBIDDEN_IN_NAMES, forbiddenProblem } from '../../shared/forbidden-characters.ts';

/** The profile without level names. The user can't change it. */
export const NO_PROFILE = 'None';
export const profileText = (name: unknown): string => (name === NO_PROFILE ? $localize`None` : String(name));

/** Returns what is wrong with the name of a profile, or undefined. */
export function profileNameProblem(name: string): string | undefined {
  if (!name.trim()) return $localize`Profile name cannot be empty.`;
  if (name.startsWith(' ')) return $localize`Profile name cannot start with a space.`;
  return forbiddenProblem(name, FORBIDDEN_IN_NAMES);
}
