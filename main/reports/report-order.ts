import type { ProjectDocument } from '#bridge/db';
import { reportHeader } from '#bridge/report-header';
import type { JumboReportRequest } from '#bridge/reports';
import { isNode, type ProjectContext } from '../projects/context.ts';
import type { ReportOrder } from './report-kind.ts';

/** The project or folder that the user works in, as it is now: what he changes later is for his next report. */
export async function reportedProject(
  { store }: Pick<ProjectContext, 'store'>,
  nodeId: string,
): Promise<Pick<ReportOrder, 'projectName' | 'header' | 'settings'>> {
  const { projectName, project } = await store.read((reading) => {
    const node = reading.get(nodeId);
    const above = isNode(node) ? reading.get<ProjectDocument>(node.projectId) : undefined;
    return {
      projectName: isNode(node) ? node.name : '',
      project: above && isNode(above) && above.type === 'project' ? above : undefined,
    };
  });
  return { projectName, header: reportHeader(project) ?? {}, settings: project?.settings ?? {} };
}

export const reportOrder = async (
  context: Pick<ProjectContext, 'store'>,
  request: JumboReportRequest,
  product: string,
): Promise<ReportOrder> => ({
  ...request,
  product,
  orderedAt: Date.now(),
  ...(await reportedProject(context, request.nodeId)),
});
