import type { ImportEntry, ImportFileStatus } from '#bridge/db';
import type { ProjectContext } from '../context.ts';
import { fileNameOf } from '../results/file-name.ts';
import { mergeMpoPair } from './merge-mpo-pair.ts';
import type { Preparation } from './prepare-result.ts';
import { type Place, type Stored, storeResult } from './store-result.ts';

/** What became of one entry; `counted` names the number that it belongs to, if any. */
export interface EntryOutcome extends ImportFileStatus {
  counted?: 'succeeded' | 'duplicates' | 'cdmErrors';
  id?: string;
}

export const ADDED = 'Added succeeded';
export const DUPLICATE = 'Duplicate file detected';

const refusals = {
  damaged: { message: 'Parse error', counted: 'cdmErrors' },
  unsupported: { message: 'Unsupported test type', counted: 'cdmErrors' },
  schema: { message: 'Validation error', counted: 'cdmErrors' },
  unreadable: { message: 'File could not be read' },
} as const;

const failures = {
  noParent: 'The project or folder for the result no longer exists',
  notSaved: 'The database refused the result',
} as const;

/** Stores one file, which may have been read ahead, or one merged pair. It never throws: the next entry must follow. */
export async function importEntry(
  context: ProjectContext,
  place: Place,
  entry: ImportEntry,
  ahead?: Promise<Preparation>,
): Promise<EntryOutcome> {
  const name = typeof entry === 'string' ? fileNameOf(entry) : entry.join(' + ');
  try {
    const prepared = await (ahead ?? prepare(context, place.projectId, entry));
    if (prepared.log) context.log[prepared.log.level](prepared.log.text);
    if (prepared.ok)
      return outcomeOf(prepared.result.name, await storeResult(context, place, prepared.result, 'quick'));
    return { name, ...refusals[prepared.reason], details: 'errors' in prepared ? prepared.errors : prepared.message };
  } catch (error) {
    return { name, message: 'Save error', details: error instanceof Error ? error.message : String(error) };
  }
}

export const readFile = ({ workers, sealKey }: ProjectContext, path: string): Promise<Preparation> =>
  workers.run('prepareFile', path, sealKey());

const prepare = (context: ProjectContext, projectId: string, entry: ImportEntry): Promise<Preparation> =>
  typeof entry === 'string' ? readFile(context, entry) : mergeMpoPair(context, projectId, entry);

function outcomeOf(name: string, stored: Stored): EntryOutcome {
  if (stored.ok) return { name, message: ADDED, counted: 'succeeded', id: stored.id };
  if (stored.reason === 'duplicate') return { name, message: DUPLICATE, counted: 'duplicates' };
  return { name, message: 'Save error', details: failures[stored.reason] };
}
