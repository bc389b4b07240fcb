import type { JobType } from '#bridge/jobs';
import { failed, type Notice, success, warning } from '../../state/snackbar.service.ts';
import type { Added } from './add-documents.ts';
import type { Refusal } from './read-work-orders.ts';

interface Words extends Readonly<Record<Refusal | 'unreadable' | 'duplicate' | 'notStored' | 'imported', Notice>> {
  /** Returns the notice for a file with several jobs or templates. */
  several(added: Added): Notice;
}

const wrongTemplateFormat = $localize`File could not be read. Ensure it's in the correct format.`;
const duplicateTemplate: Notice = [$localize`Duplicate name found. Cannot add template.`, failed];

export const importTexts: Readonly<Record<JobType, Words>> = {
  JOB: {
    unreadable: [$localize`Failed to read the file. Please try again.`, warning],
    noJson: [$localize`File could not be read. Ensure it's in the correct format.`, warning],
    wrongContent: [$localize`Invalid content in file. Please choose a valid file format.`, failed],
    otherKind: [$localize`This file contains a template. Please import it on the page Job Templates.`, failed],
    duplicate: [$localize`Duplicate name found. Cannot add job.`, failed],
    notStored: [$localize`Failed to add job. Ensure the file is in the correct format.`, warning],
    imported: [$localize`Job imported successfully`, success],
    several: jobsNotice,
  },
  TEMPLATE: {
    unreadable: [$localize`Error reading file`, failed],
    noJson: [wrongTemplateFormat, failed],
    wrongContent: [$localize`Incorrect file. Please choose the correct file format.`, failed],
    otherKind: [$localize`This file contains a job. Please import it on the page Job Manager.`, failed],
    duplicate: duplicateTemplate,
    notStored: [wrongTemplateFormat, warning],
    imported: [$localize`1 template imported successfully`, success],
    several: templatesNotice,
  },
};

function jobsNotice({ ids, failed: notStored, skipped }: Added): Notice {
  const duplicateCount = skipped.filter(({ name }) => name !== undefined).length;
  const failedCount = notStored.length + skipped.length - duplicateCount;
  if (!ids.length)
    return duplicateCount
      ? [$localize`Nothing imported: these jobs already exist`, failed]
      : [$localize`Failed to import jobs due to invalid content`, failed];
  const parts = [$localize`Jobs imported: ${ids.length}:count:`];
  if (duplicateCount) parts.push($localize`duplicates skipped: ${duplicateCount}:count:`);
  if (failedCount) parts.push($localize`failed: ${failedCount}:count:`);
  return [parts.join(', '), parts.length > 1 ? warning : success];
}

function templatesNotice({ ids, failed: notStored, skipped }: Added): Notice {
  const reasons = skipped.map(({ position, name }) =>
    name === undefined
      ? $localize`Template ${position}:place:: Missing name`
      : $localize`${name}:name:: Duplicate name`,
  );
  if (!ids.length && !notStored.length) {
    if (!skipped.length) return [$localize`No valid templates found to import.`, failed];
    if (skipped.every(({ name }) => name !== undefined)) return duplicateTemplate;
    return [`${$localize`No templates imported`}. ${reasons.join('; ')}`, failed];
  }
  const imported =
    ids.length === 1
      ? $localize`1 template imported successfully`
      : $localize`${ids.length}:count: templates imported successfully`;
  const missing = [notStored.join(', '), reasons.join(', ')].filter(Boolean).join('; ');
  const text = (ids.length ? imported : '') + (missing && `. ${$localize`Failed/Skipped`}: ${missing}`);
  return [text, ids.length ? success : failed];
}
