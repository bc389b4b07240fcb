import type { IncomingMessage } from 'node:http';
import type { AutomationContext } from './context.ts';
import { notFound, type Reply } from './replies.ts';
import { handleFiles } from './routes/files.ts';
import { handleProjects } from './routes/projects.ts';
import { handleReports } from './routes/reports.ts';
import { handleGridData, handleResults } from './routes/results.ts';
import { handleValidation } from './routes/validation.ts';

/** Calls the route for the path of a request. Ignores the query, and repeated slashes in the path. */
export async function dispatch(request: IncomingMessage, context: AutomationContext): Promise<Reply> {
  const [path = ''] = (request.url ?? '').split('?');
  const [api, resource, id, sub, type] = path.split('/').filter(Boolean);
  if (api !== 'api') return notFound;
  if (resource === 'validate' && (id === 'csv' || id === 'pdf')) return handleValidation(request, id);
  if (resource !== 'projects') return notFound;
  if (id !== undefined) {
    if (sub === 'results') return handleResults(request, context, id);
    if (sub === 'grid-data') return handleGridData(request, context, id);
    if (sub === 'files') return handleFiles(request, context, id);
    if (sub === 'reports' && (type === 'csv' || type === 'pdf')) return handleReports(request, context, id, type);
  }
  return handleProjects(request, context, id);
}
