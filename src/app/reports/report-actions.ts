import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import type { ReportMenuItem } from '#bridge/api';
import { loadEarly } from '#kit/work/load-early';

export function reportActions() {
  const dialogs = inject(MatDialog);
  const load = loadEarly(() => import('./report-dialog.component.ts'));
  return {
    'report-item': async (item: unknown) => {
      const { reportName: data } = item as Partial<ReportMenuItem>;
      if (!data) return;
      const { ReportDialogComponent } = await load();
      dialogs.open(ReportDialogComponent, { width: '520px', disableClose: true, data });
    },
  };
}
