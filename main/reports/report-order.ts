import type { ProjectDocument, ProjectSettings, ReportInformation } from '#bridge/db';
import { reportHeader } from '#bridge/report-header';
import type { JumboReportRequest } from '#bridge/reports';
import { isNode, type ProjectContext } from '../projects/context.ts';

/** The report that the user has asked for, with the data of the project as it was at that moment. */
export interface ReportOrder extends JumboReportRequest {
  /** Name and version of the program, such as "Lumatrace 0.1.0". */
  readonly product: string;
  /** Milliseconds since 1970. */
  readonly orderedAt: number;
  /** Name of the project or folder that the user worked in. */
  readonly projectName: string;
  readonly header: ReportInformation;
  /** Units, and what the tables show, for example sections and cumulative losses. */
  readonly settings: ProjectSettings;
}

/** The part of an order that pages need. Workers get it without the identifiers of all results. */
export type PageOrder = Omit<ReportOrder, 'resultIds'>;

/** Reads the project of a node for a report. What the user changes later appears only in the next report. */
export async function reportedProject(
  { store }: Pick<ProjectContext, 'store'>,
  nodeId: string,
): Promise<Pick<ReportOrder, 'projectName' | 'header' | 'settings'>> {
  const { projectName, project } = await store.read((reading) => {
    const node = reading.get(nodeId);
    const owner = isNode(node) ? reading.get<ProjectDocument>(node.projectId) : undefined;
    return {
      projectName: isNode(node) ? node.name : '',
      project: owner && isNode(owner) && owner.type === 'project' ? owner : undefined,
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
