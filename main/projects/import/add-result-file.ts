import type { CDM } from '#cdm';
import type { AddResultFileReply } from '#bridge/db';
import type { Log } from '../../log.ts';
import type { ProjectContext } from '../context.ts';
import type { Preparation } from './prepare-result.ts';
import { type Place, storeResult, type Stored } from './store-result.ts';

const refusals = {
  duplicate: 'Duplicate file detected - ',
  noParent: 'The project or folder for the result no longer exists',
  notSaved: 'Save error',
} as const satisfies Record<Extract<Stored, { ok: false }>['reason'], string>;

export const addResultFile = (context: ProjectContext) =>
  async function (
    name: string,
    parentId: string,
    projectId: string,
    content: CDM | Uint8Array,
    _type: string,
  ): Promise<AddResultFileReply> {
    const prepared = await context.workers.run('prepareResult', { name, content, sealKey: context.sealKey() });
    return addPrepared(context, { projectId, parentId }, name, prepared);
  };

async function addPrepared(
  context: ProjectContext,
  place: Place,
  name: string,
  prepared: Preparation,
): Promise<AddResultFileReply> {
  if (prepared.log) context.log.info(prepared.log);
  if (!prepared.ok) {
    logRefusal(context.log, name, prepared);
    return { type: 'ERROR', message: prepared.reason === 'schema' ? prepared.errors : prepared.message };
  }
  const stored = await storeResult(context, place, prepared.result);
  if (!stored.ok) {
    return { type: 'ERROR', message: refusals[stored.reason] + (stored.reason === 'duplicate' ? name : '') };
  }
  for (const id of stored.ancestors) context.cache.invalidate(id);
  return { type: 'OK', message: 'File saved', id: stored.id };
}

export function logRefusal(log: Log, name: string, refused: Extract<Preparation, { ok: false }>): void {
  if (refused.reason !== 'schema') return log.info(`[import] ${name}:`, refused.message);
  log.info(`[cdmSchema] ${name}: ${refused.errors.length} validation error(s):`);
  for (const [at, { property, message, instance }] of refused.errors.entries()) {
    log.info(`  ${at + 1}. ${property} ${message}: ${JSON.stringify(instance)?.slice(0, 120)}`);
  }
}
