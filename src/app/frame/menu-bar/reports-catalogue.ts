import { computed, inject, InjectionToken, signal } from '@angular/core';
import type { ReportMenuItem } from '#bridge/api';
import type { ReportName } from '#bridge/reports';
import type { Menu } from '../../commands/menus.ts';
import { ReportBridgeService } from '../../state/bridge.ts';
import { reportRows } from '../../reports/report-rows.ts';

interface Catalogue {
  rows?: readonly { id: string; doc: Partial<ReportMenuItem> }[];
}
const reportItems = ({ rows = [] }: Catalogue): ReportMenuItem[] =>
  rows.map(({ id, doc: { reportName, menuName, content = '' } }) => ({
    id,
    reportName,
    menuName: menuName || 'Unknown Report',
    content,
  }));

const knownReports = Object.entries(reportRows).map(([name, { label }]): ReportMenuItem => ({
  id: name,
  reportName: name as ReportName,
  menuName: label,
  content: '',
}));

/** The reports in the menus. These are `knownReports` until the catalogue is loaded, and if it can't be loaded. */
function reportsCatalogue() {
  const reports = signal<readonly ReportMenuItem[]>(knownReports);
  const loaded = inject(ReportBridgeService)
    .getReportsCatalog()
    .then(reportItems)
    .catch((error): ReportMenuItem[] => {
      console.error('Error loading reports catalog:', error);
      return [];
    });
  void loaded.then((items) => {
    if (items.length) reports.set(items);
  });
  const entryOf = (report: ReportMenuItem) => {
    const label = report.reportName ? reportRows[report.reportName].label : report.menuName;
    return { id: 'report-item', label, args: [report] } as const;
  };
  return { entries: computed((): Menu['groups'] => [reports().map(entryOf)]), loaded };
}

export const ReportsCatalogue = new InjectionToken('ReportsCatalogue', { factory: reportsCatalogue });
