import type { CDM } from '#cdm';
import type { AddResultFileReply } from '#bridge/db';
import { instrumentFormat } from '#tracelet';
import type { ProjectContext } from '../context.ts';
import { refusalLines } from './refusal-lines.ts';
import { type Place, storeResult, type Stored } from './store-result.ts';

const refusals = {
  duplicate: 'Duplicate file detected - ',
  noParent: 'The project or folder for the result no longer exists',
  notSaved: 'Save error',
} as const satisfies Record<Extract<Stored, { ok: false }>['reason'], string>;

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

/** Stores a document that was read from a file elsewhere, with the file's bytes where there are any. */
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

async function add(
  context: ProjectContext,
  place: Place,
  name: string,
  content: CDM | Uint8Array,
  received?: Uint8Array,
): Promise<AddResultFileReply> {
  const { workers, sealKey, log } = context;
  try {
    const prepared = await workers.run('prepareResult', { name, content, sealKey: sealKey() });
    if (prepared.log) log[prepared.log.level](prepared.log.text);
    if (!prepared.ok) {
      log.warn(refusalLines(name, prepared).join('\n'));
      return { type: 'ERROR', message: prepared.reason === 'schema' ? prepared.errors : prepared.message };
    }
    const { result } = prepared;
    if (received) result.source = { content_type: getBinaryMimeType(name), data: received };
    const stored = await storeResult(context, place, result);
    if (!stored.ok) {
      return { type: 'ERROR', message: refusals[stored.reason] + (stored.reason === 'duplicate' ? name : '') };
    }
    return { type: 'OK', message: 'File saved', id: stored.id };
  } catch (error) {
    // Such as a full disk: whoever adds many files one by one must hear of each.
    log.error(`[import] ${name}:`, error);
    return { type: 'ERROR', message: error instanceof Error ? error.message : String(error) };
  }
}

export const getBinaryMimeType = (name: string): string =>
  instrumentFormat(name)?.mimeType ?? 'application/octet-stream';
