import type { Api, ApiEvents, FileAccess, HostMessages } from './api.ts';
import type { Nimbrel, NimbrelEvents } from './cloud.ts';
import type { DialogEvents, Dialogs } from './dialogs.ts';
import type { DatabaseEvents, ProjectDatabase } from './db.ts';
import type { Instrument, InstrumentEvents } from './instrument.ts';
import type { JobTemplateStore } from './jobs.ts';
import type { CsvTemplatePath, JumboReport, ReportEvents, ReportService, TemplatePath } from './reports.ts';
import type { FirmwareStore } from './stores.ts';

/** The objects that the host offers to the screens. A call of anything else rejects with the code "NOT_AVAILABLE". */
export interface BridgeObjects {
  api: Api;
  dialogs: Dialogs;
  db: ProjectDatabase;
  jobs_templates_db: JobTemplateStore;
  inst_firmware_db: FirmwareStore;
  instrument: Instrument;
  nimbrel: Nimbrel;
  hostMessages: HostMessages;
  fileAccess: FileAccess;
  templatePath: TemplatePath;
  csvTemplatePath: CsvTemplatePath;
  jumboReport: JumboReport;
  reportService: ReportService;
}

/** The events that the host sends to the screens, with their payloads. */
export interface BridgeEvents
  extends DatabaseEvents, ApiEvents, DialogEvents, InstrumentEvents, NimbrelEvents, ReportEvents {}

/** Sends an event to the screens. */
export type Push = <Name extends keyof BridgeEvents>(name: Name, payload: BridgeEvents[Name]) => void;
