import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import type { ReportMenuItem } from '#bridge/api';

export function reportActions() {
  const dialogs = inject(MatDialog);
  return {
    'report-item': async (item: unknown) => {
      const { reportName: data } = item as Partial<ReportMenuItem>;
      if (!data) return;
      const { ReportDialogComponent } = await import('./report-dialog.component.ts');
      dialogs.open(ReportDialogComponent, { width: '520px', disableClose: true, data });
    },
  };
}
