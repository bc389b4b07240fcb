import { inject, InjectionToken } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import type { CloudReply, NimbrelFileStatus, NimbrelImportResult, NimbrelJob, NimbrelTestFile } from '#bridge/cloud';
import type { ImportPlace } from '#bridge/db';
import { loadEarly } from '#kit/work/load-early';
import { NimbrelBridgeService } from '../state/bridge.ts';
import { followRun } from '../state/follow-run.ts';
import { filterTestFiles, type TestFileFilters } from './filter-test-files.ts';

export interface ImportJobOptions {
  testFileFilters?: TestFileFilters;
  /** Returns where to store the results. Called when an import starts. */
  getPlace: () => ImportPlace | undefined;
}

function nimbrel() {
  const cloud = inject(NimbrelBridgeService);
  const dialogs = inject(MatDialog);
  const loadDialog = loadEarly(() => import('./nimbrel-job-import-dialog.component.ts'));

  async function getJobFileInfo(
    { workflow }: Pick<NimbrelJob, 'workflow'>,
    filters?: TestFileFilters,
  ): Promise<CloudReply<readonly NimbrelTestFile[]>> {
    const reply = await cloud.getJobFileInfo(workflow?.workOrderId ?? '');
    return 'value' in reply ? { value: filterTestFiles(reply.value, filters) } : reply;
  }

  return {
    getJobs: cloud.getJobs,
    getJobsById: cloud.getJobsById,
    getJobFileInfo,

    /** Resolves when the dialog is closed. An import may still be running then. */
    async importJobDialog(options: ImportJobOptions): Promise<void> {
      const { NimbrelJobImportDialogComponent } = await loadDialog();
      const size = { width: '90vw', maxWidth: '1300px' };
      await firstValueFrom(dialogs.open(NimbrelJobImportDialogComponent, { data: options, ...size }).afterClosed());
    },

    /**
     * Imports `files` of a job, or all files that pass the filters when `files` is undefined. Returns null when the job
     * or the place for the results is missing, or `files` is empty.
     */
    async importJob(
      workflowId: string | undefined,
      files: readonly NimbrelTestFile[] | undefined,
      { testFileFilters, getPlace }: ImportJobOptions,
      showStatus: (status: NimbrelFileStatus) => void = () => {},
    ): Promise<CloudReply<NimbrelImportResult> | null> {
      const place = getPlace();
      if (!place || !workflowId || files?.length === 0) return null;
      const workOrder = await cloud.getWorkOrder(workflowId);
      if ('failure' in workOrder) return workOrder;
      const wanted = files ? { value: files } : await getJobFileInfo(workOrder.value, testFileFilters);
      if ('failure' in wanted) return wanted;
      const importWanted = (run: string) => cloud.importFiles(wanted.value, place, run);
      return { value: await followRun('nimbrelFileStatus', showStatus, importWanted) };
    },
  };
}
export type NimbrelService = ReturnType<typeof nimbrel>;
/** Jobs of the cloud service and their result files. */
export const NimbrelService = new InjectionToken('NimbrelService', { factory: nimbrel });
