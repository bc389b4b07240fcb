import type { Push } from '#bridge/objects';
import type { Log } from '../log.ts';
import type { Projects } from '../projects/database.ts';
import type { JumboReportManager } from '../reports/jumbo-report-manager.ts';

/** The parts of the program that the routes use. */
export interface AutomationContext {
  projects: Pick<Projects, 'members' | 'operations' | 'context'>;
  reports: Pick<JumboReportManager, 'start'>;
  push: Push;
  log: Log;
}
