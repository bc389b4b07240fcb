import type { ErrorRecord, WriteReply } from './replies.ts';

// Values of fields in work orders. Instruments and the cloud service use them too.
export type NimbrelStatus = 'None' | 'Incomplete' | 'Marginal' | 'Pass' | 'Fail' | 'Skipped';
export type OpenEndedStatus = 'open' | 'closed';
export type ValueType = 'string' | 'boolean' | 'select' | 'number';
export type JobCreatedBy = 'nbJobMgr' | 'nbWfApi' | 'nbWoApi' | 'fwg' | 'inst' | 'fwgApi';
export type JobManagedBy = 'nb' | 'fwg' | 'inst';
export type JobState = 'conflict' | 'resolved' | 'resolvedClear';
/** Only screens use "pending". */
export type JobResultStatus = 'pending' | 'none' | 'marginal' | 'pass' | 'fail' | 'skipped';

/** Fields that aren't known here are kept, so that files and instruments get them back. */
interface UnknownFields {
  [field: string]: unknown;
}

/** A place to test. */
export interface TestLocation extends UnknownFields {
  label?: string;
  /** Unique among all tests and test locations of a work order. */
  testPlanIndex?: number;
}

export interface WorkOrderTest extends UnknownFields {
  type?: string;
  label?: string;
  description?: string;
  configuration?: Readonly<Record<string, unknown>>;
  testPlanIndex?: number;
  /** The instruments that can run the test. */
  deployableTo?: readonly { assetType?: string; model?: string }[];
  testLocations?: readonly TestLocation[];
}

export interface Workflow extends UnknownFields {
  /** Name of a job. */
  workOrderId?: string;
  /** Name of a template. In a job, it is the template that the job was made from. */
  typeName?: string;
  template?: boolean;
  date?: string;
  jobManagement?: { createdBy?: JobCreatedBy; managedBy?: JobManagedBy };
}

export interface WorkOrder extends UnknownFields {
  workflow?: Workflow;
  /** In the user's local time, although it ends with a "Z". */
  jobModifiedOn?: string;
  assetInfo?: UnknownFields & { assetType?: string; model?: string; uniqueId?: string };
  tests?: readonly WorkOrderTest[];
}

/** The content of a job or template, and of `.job.json` and `.tpl.json` files. Screens show the first work order. */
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
  /** When the name or the content last changed, in the user's local time, although it ends with a "Z". */
  modified: string;
  /** Types of the instruments that can run one of its tests. */
  instruments: readonly string[];
}

/** Jobs and job templates, `jobs_templates_db`. */
export interface JobTemplateStore {
  getAllJobs(): Promise<readonly JobRow[]>;
  getAllTemplates(): Promise<readonly JobRow[]>;
  /** Returns the content as it was stored. It can contain an older name, since renaming doesn't change the content. */
  getWorkOrder(id: string): Promise<WorkOrderDocument | ErrorRecord>;
  addJobTemplate(name: string, content: WorkOrderDocument, type: JobType): Promise<WriteReply>;
  /** Without `content`, only the name changes. */
  updateJobTemplate(id: string, name: string, type: JobType, content?: WorkOrderDocument): Promise<WriteReply>;
  deleteJobTemplate(id: string): Promise<WriteReply>;
}
