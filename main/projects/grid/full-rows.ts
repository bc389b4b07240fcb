import type { ResultsGridRow } from '#cdm';
import { isNode, isResult, type ProjectContext } from '../context.ts';
import { readGridRows } from './grid-rows.ts';
import { loadMeasurementColumns } from './measurement-columns.ts';

/** Returns the rows of a project or folder, including their measurement columns. */
export const getResultsGridOptimized = (context: ProjectContext) => (nodeId: string) =>
  fullRows(context, nodeId, () => true);

/**
 * Returns the rows of all results in a project, or of those directly in a folder, including their measurement columns.
 */
export const getResultsGridOG = (context: ProjectContext) => (nodeId: string) =>
  fullRows(context, nodeId, (ancestors) => ancestors[0] === nodeId || ancestors.at(-1) === nodeId);

async function fullRows(
  context: ProjectContext,
  nodeId: string,
  isWanted: (ancestors: readonly string[]) => boolean,
): Promise<ResultsGridRow[]> {
  const rows: ResultsGridRow[] = [];
  for await (const slice of readGridRows(context, nodeId))
    for (const { row, ancestors } of slice) if (isWanted(ancestors)) rows.push({ ...row, _lazyLoadEnabled: false });
  const columns = await loadMeasurementColumns(context)(rows.map(({ id }) => id));
  const byId = new Map(columns.map((values) => [values.id, values]));
  return rows.map((row) => Object.assign(row, byId.get(row.id)));
}

/** Returns all projects, folders and results, but not the settings, which have the user's logins. */
export const getAllDocsForGrid = ({ store }: ProjectContext) =>
  async function (): Promise<{ total_rows: number; rows: { id: string; rev: string; doc: object }[] }> {
    const rows: { id: string; rev: string; doc: object }[] = [];
    for await (const slice of store.list([{ type: 'project' }, { type: 'folder' }, { type: 'result' }]))
      for (const { document } of slice)
        if (isNode(document) || isResult(document)) rows.push({ id: document._id, rev: document._rev, doc: document });
    return { total_rows: rows.length, rows };
  };
