import type { ProjectDocument, ReportInformation } from './documents.ts';

/** The report header of a project: its own, else the one among its settings, where clones and older projects have it. */
export const reportHeader = (
  project: Partial<Pick<ProjectDocument, 'reportInformation' | 'settings'>> | undefined,
): ReportInformation | undefined => project?.reportInformation ?? project?.settings?.reportInformation;
