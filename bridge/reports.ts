/** Where the templates of the reports stand, by report. */
export type TemplatePathTable = Readonly<Record<string, string>>;
export interface TemplatePath {
  getTemplatePath(): Promise<readonly [TemplatePathTable]>;
}
export interface CsvTemplatePath {
  getCsvTemplatePath(): Promise<readonly [TemplatePathTable]>;
}

export interface ReportFile {
  directory: string;
  filename: string;
}

/** The report engine, `reportService`. */
export interface ReportService {
  generateReport(data: unknown, template: string): Promise<unknown>;
  generateReportByName(data: unknown, name: string): Promise<unknown>;
  generateCSVReportSummary(data: unknown, name: string): Promise<unknown>;
  generateCSVTier1MpoReportSummary(data: unknown, name: string): Promise<unknown>;
  generateReportCSVDetailedReport(data: unknown, name: string): Promise<unknown>;
  getReportsCatalog(): Promise<unknown>;
  chooseSaveDirectory(): Promise<string | undefined>;
  saveFileToDirectory(file: ReportFile & { buffer: Uint8Array }): Promise<string>;
  deleteFile(filePath: string): Promise<void>;
  generateAndSaveDetailReport(
    report: ReportFile & { data: unknown; template: string },
  ): Promise<{ success: true; filePath: string } | { success: false; error: string }>;
}

/** Reports over thousands of results, `jumboReport`. */
export interface JumboReport {
  start(request: unknown): Promise<unknown>;
  registerBatch(
    jobId: string,
    docIndex: number,
    batchIndex: number,
    totalBatches: number,
    totalDocs: number,
    filePath: string,
  ): Promise<unknown>;
  finalizeOutputDoc(jobId: string, docIndex: number, totalDocs: number, outputFilename: string): Promise<unknown>;
  completeJob(jobId: string, durationMs: number): Promise<unknown>;
  errorJob(jobId: string, error: string, retainedBatchFiles: readonly string[]): Promise<unknown>;
  cancel(jobId: string): Promise<unknown>;
  getStatus(jobId: string): Promise<unknown>;
  openOutputDir(dirPath: string): Promise<unknown>;
  renderBatch(params: unknown): Promise<{ success: boolean }>;
}

export interface ReportEvents {
  'jumbo-report:progress': unknown;
  'jumbo-report:complete': unknown;
  'jumbo-report:error': unknown;
  /** Files of a report that a crash had left behind were removed. */
  'jumbo-report:orphans-cleaned': undefined;
}

export interface AutomationPdfResult {
  requestId: string;
  success: boolean;
  filePath?: string;
  error?: string;
}

/** Reports that test tooling asks for, `automation`. */
export interface Automation {
  automationPdfResult(result: AutomationPdfResult): Promise<void>;
}
export interface AutomationEvents {
  'automation:generate-pdf': unknown;
}
