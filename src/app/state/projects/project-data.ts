import { inject } from '@angular/core';
import type { ResultsGridRow } from '#cdm';
import type { LoadProjectProgress } from '#bridge/db';
import { DatabaseBridgeService } from '../bridge.ts';
import { followRun } from '../follow-run.ts';
import { deduplicate } from '../performance/deduplicate.ts';
import { cacheTracker, isFromCache } from '../performance/project-cache-status.ts';

type ShowProgress = (progress: LoadProjectProgress) => void;

/** Reads the results that are stored below a project or folder. `getRows` has those on screen. */
export function projectData() {
  const database = inject(DatabaseBridgeService);

  /** Returns the rows of all results below a node, without most of their measurement columns. */
  async function getProjectData(nodeId: string, showProgress: ShowProgress = () => {}): Promise<ResultsGridRow[]> {
    const start = performance.now();
    const rows = await followRun('loadProjectProgress', showProgress, (run) => database.getResultsGrid(nodeId, run));
    const timeMs = performance.now() - start;
    cacheTracker.recordLoad(rows.length, timeMs, isFromCache(timeMs, rows.length));
    return rows;
  }

  return {
    getProjectData,
    /** Like `getProjectData`, but returns each result only once. */
    loadProjectDataSafely: async (nodeId: string, showProgress?: ShowProgress) =>
      deduplicate(await getProjectData(nodeId, showProgress)),
    loadMeasurementColumns: (resultIds: readonly string[]) => database.loadMeasurementColumns(resultIds),
    /** Returns names and types of the results in a folder, or in a whole project. */
    getNodeChildren: (nodeId: string) => database.getChildrenOfDocument(nodeId),
  };
}
export type ProjectData = ReturnType<typeof projectData>;
