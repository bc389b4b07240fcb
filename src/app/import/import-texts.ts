import type { ImportFileStatus, ImportSummary } from '#bridge/db';
import { translate } from '../state/language/translate.ts';

const endings = '.json, .sor, .msor, .rvln, .ocd, .ats, .pmd';

/** What the dialog says when it opens. */
export function startText(accepted: number, refused: number): string {
  if (!accepted && !refused) return $localize`No files selected`;
  if (!accepted)
    return refused === 1
      ? $localize`Error: No valid files selected. Please select ${endings}:endings: files.`
      : $localize`Error: All ${refused}:count: files are invalid formats. Please select ${endings}:endings: files.`;
  return refused
    ? $localize`Found ${accepted}:accepted: valid file(s) and ${refused}:refused: invalid file(s). Importing valid files...`
    : $localize`Importing ${accepted}:accepted: file(s)...`;
}

/** What it says when all is done; `errors` counts the refused files too. */
export function endText(summary: ImportSummary, errors: number, total: number): string {
  const { succeeded, duplicates, cdmErrors, progress } = summary;
  const isContent = cdmErrors === progress; // else the disk is to blame, not the files
  if (!succeeded && !duplicates && isContent)
    return total === 1
      ? $localize`Error: The selected file is not a valid result file and could not be imported.`
      : $localize`Error: None of the ${total}:count: selected files are valid result files.`;
  if (errors || duplicates)
    return $localize`Completed with issues: ${succeeded}:imported: imported, ${duplicates}:duplicates: duplicate(s), ${errors}:errors: error(s).`;
  return $localize`Completed`;
}

export interface ImportProblem {
  name: string;
  reason: string;
  isDuplicate?: boolean;
}

/** Why a file was not imported; nothing for one that was. */
export function problemOf({ name, message, details }: ImportFileStatus): ImportProblem | undefined {
  if (message === 'Added succeeded') return undefined;
  if (message.startsWith('Duplicate'))
    return { name, isDuplicate: true, reason: $localize`Duplicate: this result is already in the project.` };
  if (typeof details === 'string' && details) return { name, reason: translate(details) };
  const first = typeof details === 'object' ? details[0] : undefined;
  return { name, reason: first ? `${first.property} ${first.message}` : translate(message) };
}

/** Damaged files first: many duplicates would hide them. */
export function problemsOf(files: readonly ImportFileStatus[]): ImportProblem[] {
  const problems = files.flatMap((file) => problemOf(file) ?? []);
  return [...problems.filter((each) => !each.isDuplicate), ...problems.filter((each) => each.isDuplicate)];
}
