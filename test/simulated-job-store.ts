import type { JobRow, JobTemplateStore, JobType, WorkOrderDocument } from '#bridge/jobs';
import { contentParts } from '../main/jobs/stored-job.ts';

interface JobInMemory extends JobRow {
  type: JobType;
  content: WorkOrderDocument;
}
const missing = { error: true, status: 404, message: 'missing' } as const;

/** A store of jobs and templates in memory, for tests of the screens. */
export function simulatedJobStore() {
  const jobs = new Map<string, JobInMemory>();
  const put = (id: string, changes: Partial<JobInMemory>) => {
    const modified = '2026-03-14T09:26:53.000Z';
    const before = jobs.get(id) ?? { id, name: '', type: 'JOB', content: { cdm: [] }, instruments: [] };
    const { template, instruments } = contentParts(changes.content ?? before.content);
    jobs.set(id, { ...before, ...changes, template, instruments, modified });
    return { ok: true, id, rev: '1' } as const;
  };
  const list = (type: JobType) => [...jobs.values()].filter((job) => job.type === type);
  const store: JobTemplateStore = {
    getAllJobs: async () => list('JOB'),
    getAllTemplates: async () => list('TEMPLATE'),
    getWorkOrder: async (id) => jobs.get(id)?.content ?? missing,
    addJobTemplate: async (name, content, type) => put(`job ${jobs.size + 1}`, { name, content, type }),
    updateJobTemplate: async (id, name, type, content) =>
      jobs.has(id) ? put(id, { name, type, ...(content && { content }) }) : missing,
    deleteJobTemplate: async (id) => (jobs.delete(id) ? { ok: true, id, rev: '2' } : missing),
  };
  return store;
}
