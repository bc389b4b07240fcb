import type { JobRow, JobTemplateStore, JobType, WorkOrderDocument } from '#bridge/jobs';
import { contentParts } from '../main/jobs/stored-job.ts';

interface Kept extends JobRow {
  type: JobType;
  content: WorkOrderDocument;
}
const missing = { error: true, status: 404, message: 'missing' } as const;

/** A store of jobs and templates in memory, for tests of the screens. */
export function playedJobStore() {
  const kept = new Map<string, Kept>();
  const put = (id: string, job: Partial<Kept>) => {
    const modified = '2026-03-14T09:26:53.000Z';
    const before = kept.get(id) ?? { id, name: '', type: 'JOB', content: { cdm: [] }, instruments: [] };
    const { template, instruments } = contentParts(job.content ?? before.content);
    kept.set(id, { ...before, ...job, template, instruments, modified });
    return { ok: true, id, rev: '1' } as const;
  };
  const list = (type: JobType) => [...kept.values()].filter((job) => job.type === type);
  const store: JobTemplateStore = {
    getAllJobs: async () => list('JOB'),
    getAllTemplates: async () => list('TEMPLATE'),
    getWorkOrder: async (id) => kept.get(id)?.content ?? missing,
    addJobTemplate: async (name, content, type) => put(`job ${kept.size + 1}`, { name, content, type }),
    updateJobTemplate: async (id, name, type, content) =>
      kept.has(id) ? put(id, { name, type, ...(content && { content }) }) : missing,
    deleteJobTemplate: async (id) => (kept.delete(id) ? { ok: true, id, rev: '2' } : missing),
  };
  return store;
}
