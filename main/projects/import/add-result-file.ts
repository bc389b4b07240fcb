import type { CDM } from '#cdm';
import type { AddResultFileReply, ImportPlace } from '#bridge/db';
import { instrumentFormat } from '#tracelet';
import type { ProjectContext } from '../context.ts';
import { refuseTooLarge } from './import-entry.ts';
import type { Preparation } from './prepare-result.ts';
import { type StoreOutcome, storeResult } from './store-result.ts';

const refusals = {
  duplicate: 'Duplicate file detected - ',
  noParent: 'The project or folder for the result no longer exists',
  notSaved: 'Save error',
} as const satisfies Record<Extract<StoreOutcome, { ok: false }>['reason'], string>;

export const addResultFile = (context: ProjectContext) =>
  function (
    name: string,
    parentId: string,
    projectId: string,
    content: CDM | Uint8Array,
    _type: string,
  ): Promise<AddResultFileReply> {
    return add(context, { projectId, parentId }, name, content);
  };

/** Stores a document that the caller has read from a file, with the bytes of the file if there are any. */
export const addSingleTestCdmFile = (context: ProjectContext) =>
  function (
    name: string,
    parentId: string,
    projectId: string,
    cdm: CDM,
    received: Uint8Array | undefined,
    extension: string,
  ): Promise<AddResultFileReply> {
    return add(context, { projectId, parentId }, name, cdm, extension === '.json' ? undefined : received);
  };

const add = (
  context: ProjectContext,
  place: ImportPlace,
  name: string,
  content: CDM | Uint8Array,
  received?: Uint8Array,
): Promise<AddResultFileReply> =>
  addPrepared(context, place, name, async () => {
    const file = { name, content, sealKey: context.sealKey() };
    const prepared = await context.workers.runAnywhere('prepareResult', file).catch(refuseTooLarge);
    if (prepared.ok && received) prepared.result.source = { content_type: getBinaryMimeType(name), data: received };
    return prepared;
  });

/** Stores the result that `prepare` returns. Never rejects: the reply says what went wrong. */
export async function addPrepared(
  context: ProjectContext,
  place: ImportPlace,
  name: string,
  prepare: () => Promise<Preparation>,
): Promise<AddResultFileReply> {
  const { log } = context;
  try {
    const prepared = await prepare();
    if (prepared.log) log[prepared.log.level](prepared.log.text);
    if (!prepared.ok) {
      log.warn(refusalLines(name, prepared).join('\n'));
      return { type: 'ERROR', message: prepared.reason === 'schema' ? prepared.errors : prepared.message };
    }
    const stored = await storeResult(context, place, prepared.result);
    if (stored.ok) return { type: 'OK', message: 'File saved', id: stored.id };
    const message = refusals[stored.reason];
    if (stored.reason === 'duplicate') return { type: 'ERROR', message: message + name, counted: 'duplicates' };
    return { type: 'ERROR', message };
  } catch (error) {
    log.error(`[import] ${name}:`, error); // for example a full disk
    return { type: 'ERROR', message: error instanceof Error ? error.message : String(error) };
  }
}

/** Returns the lines for the log about a file that was refused because of its content. */
function refusalLines(name: string, refused: Extract<Preparation, { ok: false }>): string[] {
  if (refused.reason !== 'schema') return [`[import] ${name}: ${refused.detail ?? refused.message}`];
  return [
    `[cdmSchema] ${name}: ${refused.errors.length} validation error(s):`,
    ...refused.errors.map(({ property, message, instance }, index) => {
      return `${index + 1}. ${property} ${message}: ${JSON.stringify(instance)?.slice(0, 120)}`;
    }),
  ];
}

export const getBinaryMimeType = (name: string): string =>
  instrumentFormat(name)?.mimeType ?? 'application/octet-stream';
