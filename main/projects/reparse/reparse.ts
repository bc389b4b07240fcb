import type { ReparseStatus, ReparseSummary, ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { instrumentFormat, parserVersion } from '#tracelet';
import type { ProjectContext } from '../context.ts';
import { replaceDocument } from '../results/replace-document.ts';
import type { StoredParts } from '../results/stored-parts.ts';

type Outcome = Exclude<keyof ReparseSummary, 'total'>;

/** Reads results again from the files they came from, and the request that stops it. */
export function reparse(context: ProjectContext) {
  const { store, push, workers, log } = context;
  const running = new Set<{ cancelled: boolean }>();

  async function reparseCdmFromBinary(docIds: readonly string[]): Promise<ReparseSummary> {
    const state = { cancelled: false };
    running.add(state);
    const counts = { succeeded: 0, failed: 0, skipped: 0, noAttachment: 0, lossProfile: 0 };
    const total = docIds.length;
    for (const [at, id] of docIds.entries()) {
      if (state.cancelled) break;
      const { name, outcome } = await renew(id);
      counts[outcome]++;
      push('reparseCdmStatusMsg', { total, ...counts, progress: at + 1, currentFile: name } satisfies ReparseStatus);
    }
    running.delete(state);
    return { total, ...counts };
  }

  async function renew(id: string): Promise<{ name: string; outcome: Outcome }> {
    let name = id;
    try {
      const result = await store.get<ResultDocument>(id, ['json', 'binary']);
      if (isRefused(result)) throw new Error(result.message);
      name = result.name || id;
      return { name, outcome: await renewResult(result, name) };
    } catch (error) {
      log.error(`[reparseCdmFromBinary] Error processing doc ${id}:`, error);
      return { name, outcome: 'failed' };
    }
  }

  async function renewResult({ _id, measTypeLabel, _attachments }: ResultDocument, name: string): Promise<Outcome> {
    const [json, source] = [_attachments?.['json']?.data, _attachments?.['binary']?.data];
    if (measTypeLabel?.toLowerCase() === 'loss profile') {
      const parts = json && (await workers.run('refreshLinkLoss', json));
      if (parts) await replace(_id, parts, {});
      return 'lossProfile';
    }
    if (!source) return 'noAttachment';
    if (!instrumentFormat(name)) return 'skipped';
    const rebuilt = await workers.run('rebuildDocument', name, source, context.sealKey());
    if (!rebuilt.ok) {
      log.warn(`[reparseCdmFromBinary] Parse failed for ${name}:`, rebuilt.problem);
      return 'failed';
    }
    await replace(_id, rebuilt.parts, { parserVersion });
    return 'succeeded';
  }

  async function replace(id: string, parts: StoredParts, fields: Partial<ResultDocument>): Promise<void> {
    const reply = await replaceDocument(context, id, parts, fields);
    if (isRefused(reply)) throw new Error(reply.message);
  }

  return {
    reparseCdmFromBinary,
    async reparseCdmFromBinaryCancel(): Promise<void> {
      for (const state of running) state.cancelled = true;
    },
  };
}
