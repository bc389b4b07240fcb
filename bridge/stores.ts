import type { WriteReply } from './replies.ts';

export interface StoredRows<Doc> {
  total_rows: number;
  rows: { id: string; doc: Doc }[];
}

export interface JobTemplateDocument {
  _id: string;
  _rev: string;
  type: string;
  name: string;
  content: unknown;
}

/** Jobs and job templates, `jobs_templates_db`. */
export interface JobTemplateStore {
  getAllJobs(): Promise<JobTemplateDocument[]>;
  getAllTemplates(): Promise<JobTemplateDocument[]>;
  addJobTemplate(name: string, content: unknown, type: string): Promise<WriteReply>;
  updateJobTemplate(id: string, name: string, type: string, content: unknown): Promise<WriteReply>;
  deleteJobTemplate(id: string, rev: string): Promise<WriteReply>;
}

export interface FirmwareRecord {
  _id: string;
  _rev: string;
  instrument: string;
  version: string;
  date: string;
}

/** Firmware versions known for the instruments, `inst_firmware_db`. */
export interface FirmwareStore {
  getAllFirmware(): Promise<StoredRows<FirmwareRecord>>;
  addFirmware(instrument: string, version: string, date: string): Promise<WriteReply>;
  deleteFirmware(id: string, rev: string): Promise<WriteReply>;
}
