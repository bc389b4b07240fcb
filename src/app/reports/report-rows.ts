import { formatDate } from '@angular/common';
import type { ReportName } from '#bridge/reports';

/** What differs between the dialogs of the reports. */
export interface ReportRow {
  /** The name of the report in the menus. */
  readonly label: string;
  readonly heading: string;
  /** The user setting that keeps the folder of the last report. */
  readonly folderKey: string;
  /** Returns the name for the files. `node` is the name of the project or folder that the user works in. */
  title(node: string, day: string, time: string): string;
  /** Whether the user can choose how many results one file holds. */
  readonly hasSizes?: boolean;
}

export const reportRows: Readonly<Record<ReportName, ReportRow>> = {
  detailedReportByTestType: {
    label: $localize`Detailed Report by test type PDF`,
    heading: $localize`Exporting Detailed PDF Report by Test Type`,
    folderKey: 'jumbo-last-output-dir',
    title: (_, day, time) => `Test_Report_${day} ${time}`,
    hasSizes: true,
  },
  detailedReportByLabel: {
    label: $localize`Detailed Report by label PDF`,
    heading: $localize`Exporting Detailed PDF Report by Label`,
    folderKey: 'jumbo-last-output-dir',
    title: (_, day, time) => `Label_Report_${day} ${time}`,
    hasSizes: true,
  },
  summaryReportPdf: {
    label: $localize`Summary Report PDF`,
    heading: $localize`Exporting Summary PDF Report`,
    folderKey: 'summary-last-output-dir',
    title: (node, day, time) => `${node} ${day} ${time}`,
  },
  summaryReportCsv: {
    label: $localize`Summary Report CSV`,
    heading: $localize`Exporting Summary CSV Report`,
    folderKey: 'csv-summary-last-output-dir',
    title: (node, day, time) => `${node}_${day}_${time}`,
  },
  detailedReportCsv: {
    label: $localize`Detailed Report CSV`,
    heading: $localize`Exporting Detailed CSV Report`,
    folderKey: 'csv-detailed-last-output-dir',
    title: (node, day, time) => `${node}_${day}_${time}`,
  },
  tier1MpoSummaryReportCsv: {
    label: $localize`Tier 1 MPO Summary Report CSV`,
    heading: $localize`Exporting Tier 1 MPO Summary CSV`,
    folderKey: 'csv-tier1mpo-last-output-dir',
    title: (_, day, time) => `Tier1_MPO_Summary_Report_${day}_${time}`,
  },
};

/** Returns the title with the local time, in characters that file names can contain. */
export const reportTitle = (row: ReportRow, node: string, now: Date) =>
  row.title(node, formatDate(now, 'yyyy-MM-dd', 'en'), formatDate(now, 'HH-mm-ss', 'en'));

const sizes = [1000, 500, 250, 100];
/**
 * Returns the numbers of results per file that the user can choose from. Leaves out a number when the next smaller one
 * already puts all results into one file. For up to 100 results there is no choice.
 */
export const fileSizes = (results: number) => sizes.filter((size, index) => results > (sizes[index + 1] ?? size));
