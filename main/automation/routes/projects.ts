import type { IncomingMessage } from 'node:http';
import type { ProjectSettings } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { Selector } from '../../store/selector.ts';
import type { AutomationContext } from '../context.ts';
import { fieldsOf, notFound, ok, readBody, refused, withFailures, type Reply } from '../replies.ts';

/** Lists, creates and deletes projects. */
export async function handleProjects(
  request: IncomingMessage,
  context: AutomationContext,
  id: string | undefined,
): Promise<Reply> {
  if (request.method === 'GET' && id === undefined) return withFailures(() => list(context));
  if (request.method === 'POST' && id === undefined)
    return withFailures(async () => create(context, fieldsOf(JSON.parse(await readBody(request)))));
  if (request.method === 'DELETE' && id !== undefined) return withFailures(() => remove(context, id));
  return notFound;
}

async function list({ projects }: AutomationContext): Promise<Reply> {
  const allProjects = await projects.operations.getAllProjectsDirect();
  return ok({ projects: allProjects.map(({ _id, name, numResults }) => ({ projectId: _id, name, numResults })) });
}

async function create(
  { projects, push }: AutomationContext,
  { name, settings }: Readonly<Record<string, unknown>>,
): Promise<Reply> {
  if (typeof name !== 'string' || !name) return refused(400, 'name is required');
  const reply = await projects.members.createProject(name, (settings ?? {}) as ProjectSettings);
  if (isRefused(reply)) return refused(500, reply.message);
  push('project-hierarchy-changed', { action: 'create', projectId: reply.id });
  return { status: 201, body: { projectId: reply.id } };
}

async function remove(context: AutomationContext, projectId: string): Promise<Reply> {
  const { projects, push, log } = context;
  log.info(`[Automation] deleteProjectDirect: deleting projectId=${projectId}`);
  try {
    await logDocuments(context, projectId);
    await projects.members.deleteProject(projectId);
  } catch (error) {
    log.error('[Automation] deleteProjectDirect: FAILED —', error);
    throw error;
  }
  push('project-hierarchy-changed', { action: 'delete', projectId });
  log.info('[Automation] deleteProjectDirect: done');
  return ok({ success: true });
}

/** Logs the documents of a project, so that the log shows what a script has deleted. */
async function logDocuments({ projects, log }: AutomationContext, projectId: string): Promise<void> {
  const where: Selector[] = [{ _id: projectId }, { projectId }, { ancestors: { contains: projectId } }];
  const lines: string[] = [];
  for await (const slice of projects.context.store.list(where))
    for (const { document } of slice) lines.push(`${'type' in document ? document.type : ''} ${document._id}`);
  log.info([`[Automation] deleteProjectDirect: ${lines.length} documents`, ...lines].join('\n'));
}
