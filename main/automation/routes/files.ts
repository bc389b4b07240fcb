import type { IncomingMessage } from 'node:http';
import type { AutomationContext } from '../dispatch.ts';
import { ok, refused, withBody, type Reply } from '../replies.ts';

/** Imports result files into a node. */
export const handleFiles = (
  request: IncomingMessage,
  { projects }: AutomationContext,
  projectId: string,
): Promise<Reply> =>
  withBody(request, async ({ parentId, filePaths }) => {
    const paths = Array.isArray(filePaths) ? filePaths.filter((path) => typeof path === 'string') : [];
    if (typeof parentId !== 'string' || !parentId || !paths.length)
      return refused(400, 'parentId and filePaths[] are required');
    const summary = await projects.members.addMultipleResultFiles(projectId, parentId, paths);
    const { total, succeeded, duplicates, cdmErrors, status } = summary;
    return ok({ total, succeeded, duplicates, cdmErrors, status });
  });
