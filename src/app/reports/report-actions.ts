import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import type { ReportMenuItem } from '#bridge/api';
import { ReportDialogComponent } from './report-dialog.component.ts';

export function reportActions() {
  const dialogs = inject(MatDialog);
  return {
    'report-item': (item: unknown) => {
      const { reportName: data } = item as Partial<ReportMenuItem>;
      // Opens at once, since the report is of the results that are selected when the dialog opens.
      if (data) dialogs.open(ReportDialogComponent, { width: '520px', disableClose: true, data });
    },
  };
}
