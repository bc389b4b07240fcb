import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import type { ResultsGridRow } from '#cdm';
import { ProjectsService } from '../state/projects.service.ts';
import { BulkHcfMergeDialogComponent } from './bulk-hcf-merge-dialog.component.ts';

/** A loss profile has been merged already. */
const isOneWayTrace = ({ TestId, Test }: ResultsGridRow) => TestId === 'OTDR' && Test !== 'loss profile';

export function hollowCoreActions() {
  const { selectedRows } = inject(ProjectsService);
  const dialogs = inject(MatDialog);
  return {
    'test-merge-hcf-bulk': () =>
      void dialogs.open(BulkHcfMergeDialogComponent, {
        data: selectedRows().filter(isOneWayTrace),
        ...{ width: '1700px', maxWidth: '98vw', maxHeight: '90vh' },
      }),
  };
}
