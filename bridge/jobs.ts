import type { ErrorRecord, WriteReply } from './replies.ts';

// What work orders say in their fields; instruments and the cloud service share these words.
export type NimbrelStatus = 'None' | 'Incomplete' | 'Marginal' | 'Pass' | 'Fail' | 'Skipped';
export type OpenEndedStatus = 'open' | 'closed';
export type ValueType = 'string' | 'boolean' | 'select' | 'number';
export type JobCreatedBy = 'nbJobMgr' | 'nbWfApi' | 'nbWoApi' | 'fwg' | 'inst' | 'fwgApi';
export type JobManagedBy = 'nb' | 'fwg' | 'inst';
export type JobState = 'conflict' | 'resolved' | 'resolvedClear';
/** "pending" is for screens only. */
export type JobResultStatus = 'pending' | 'none' | 'marginal' | 'pass' | 'fail' | 'skipped';

/** Fields that nobody here knows pass through, from file to store to file or instrument. */
interface UnknownFields {
  [field: string]: unknown;
}

/** A place to test. Its number is unique in its work order, among places and tests. */
export interface TestLocation extends UnknownFields {
  label?: string;
  testPlanIndex?: number;
}

export interface WorkOrderTest extends UnknownFields {
  type?: string;
  label?: string;
  description?: string;
  configuration?: Readonly<Record<string, unknown>>;
  testPlanIndex?: number;
  /** The instruments that can run it. */
  deployableTo?: readonly { assetType?: string; model?: string }[];
  testLocations?: readonly TestLocation[];
}

export interface Workflow extends UnknownFields {
  /** Names a job. */
  workOrderId?: string;
  /** Names a template, also in the jobs that were made from it. */
  typeName?: string;
  template?: boolean;
  date?: string;
  jobManagement?: { createdBy?: JobCreatedBy; managedBy?: JobManagedBy };
}

export interface WorkOrder extends UnknownFields {
  workflow?: Workflow;
  /** The user's own time, though written with a Z. */
  jobModifiedOn?: string;
  assetInfo?: UnknownFields & { assetType?: string; model?: string; uniqueId?: string };
  tests?: readonly WorkOrderTest[];
}

/** What a job or template holds, and a `.job.json` or `.tpl.json` file. Only its first work order is shown. */
export interface WorkOrderDocument extends UnknownFields {
  cdmVersion?: string;
  cdm: readonly WorkOrder[];
}

export type JobType = 'JOB' | 'TEMPLATE';

/** A job or template as lists show it. */
export interface JobRow {
  id: string;
  name: string;
  /** The template that a job was made from. */
  template?: string;
  /** When its name or content was changed last: the user's own time, though written with a Z. */
  modified: string;
  /** Types of the instruments that can run one of its tests. */
  instruments: readonly string[];
}

/** Jobs and job templates, `jobs_templates_db`. */
export interface JobTemplateStore {
  getAllJobs(): Promise<readonly JobRow[]>;
  getAllTemplates(): Promise<readonly JobRow[]>;
  /** As it was stored: its name may be an older one. */
  getWorkOrder(id: string): Promise<WorkOrderDocument | ErrorRecord>;
  addJobTemplate(name: string, content: WorkOrderDocument, type: JobType): Promise<WriteReply>;
  /** Without content only the name changes. */
  updateJobTemplate(id: string, name: string, type: JobType, content?: WorkOrderDocument): Promise<WriteReply>;
  deleteJobTemplate(id: string): Promise<WriteReply>;
}
