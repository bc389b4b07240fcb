import type { Push } from '#bridge/objects';
import type { Log } from '../log.ts';
import type { Projects } from '../projects/database.ts';
import type { JumboReportManager } from '../reports/jumbo-report-manager.ts';

/** What the routes work with. */
export interface AutomationContext {
  projects: Pick<Projects, 'members' | 'operations' | 'context'>;
  reports: Pick<JumboReportManager, 'start'>;
  push: Push;
  log: Log;
}
