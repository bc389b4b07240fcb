import type { ProjectDocument, ReportInformation } from './documents.ts';

/** Returns the report header of a project. Clones and older projects store it in their settings. */
export const reportHeader = (
  project: Partial<Pick<ProjectDocument, 'reportInformation' | 'settings'>> | undefined,
): ReportInformation | undefined => project?.reportInformation ?? project?.settings?.reportInformation;
