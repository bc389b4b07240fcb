import type { ImportFileStatus } from '#bridge/db';
import { translate } from '../state/language/translate.ts';

export interface ImportProblem {
  name: string;
  reason: string;
}

/** Returns why a file was not imported, or undefined for one that was. */
export function problemOf({ name, message, counted, reason }: ImportFileStatus): ImportProblem | undefined {
  if (counted === 'succeeded') return undefined;
  if (counted === 'duplicates') return { name, reason: $localize`Duplicate: this result is already in the project.` };
  return { name, reason: translate(reason ?? message) };
}
