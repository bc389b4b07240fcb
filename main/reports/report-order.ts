import type { ProjectDocument } from '#bridge/db';
import { reportHeader } from '#bridge/report-header';
import type { JumboReportRequest } from '#bridge/reports';
import { isNode, type ProjectContext } from '../projects/context.ts';
import type { ReportOrder } from './report-kind.ts';

/** Adds the project as it is now: what the user changes later is for his next report. */
export async function reportOrder(
  { store }: Pick<ProjectContext, 'store'>,
  request: JumboReportRequest,
  product: string,
): Promise<ReportOrder> {
  const { projectName, project } = await store.read((reading) => {
    const node = reading.get(request.nodeId);
    const above = isNode(node) ? reading.get<ProjectDocument>(node.projectId) : undefined;
    return {
      projectName: isNode(node) ? node.name : '',
      project: above && isNode(above) && above.type === 'project' ? above : undefined,
    };
  });
  return {
    ...request,
    product,
    orderedAt: Date.now(),
    projectName,
    header: reportHeader(project) ?? {},
    settings: project?.settings ?? {},
  };
}
