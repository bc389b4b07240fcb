import type { IncomingMessage } from 'node:http';
import type { AutomationContext } from '../context.ts';
import { ok, refused, withBody, type Reply } from '../replies.ts';

/** Imports result files into a node. */
export const handleFiles = (
  request: IncomingMessage,
  { projects }: AutomationContext,
  projectId: string,
): Promise<Reply> =>
  withBody(request, async ({ parentId, filePaths }) => {
    const hasPaths =
      Array.isArray(filePaths) && filePaths.length && filePaths.every((path) => typeof path === 'string');
    if (typeof parentId !== 'string' || !parentId || !hasPaths)
      return refused(400, 'parentId and filePaths[] are required');
    const summary = await projects.members.addMultipleResultFiles(projectId, parentId, filePaths);
    const { total, succeeded, duplicates, cdmErrors, status } = summary;
    return ok({ total, succeeded, duplicates, cdmErrors, status });
  });
