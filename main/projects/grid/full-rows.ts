import { isNode, isResult, type ProjectContext } from '../context.ts';
import { getResultsGridLazy, type PlacedRow } from './grid-rows.ts';
import { loadMeasurementColumns } from './measurement-columns.ts';

/** The rows of a project or folder with their measurement columns filled. */
export const getResultsGridOptimized = (context: ProjectContext) =>
  async function (nodeId: string): Promise<PlacedRow[]> {
    const rows = await getResultsGridLazy(context)(nodeId);
    const columns = await loadMeasurementColumns(context)(rows.map(({ id }) => id));
    const byId = new Map(columns.map((values) => [values.id, values]));
    return rows.map(({ _lazyLoadEnabled, ...row }) => Object.assign(row, byId.get(row.id)));
  };

/** The same, but a folder gives only the results directly in it. */
export const getResultsGridOG = (context: ProjectContext) =>
  async function (nodeId: string | null | undefined): Promise<PlacedRow[] | null> {
    if (!nodeId) return null;
    const rows = await getResultsGridOptimized(context)(nodeId);
    return rows.filter(({ _ancestors }) => _ancestors[0] === nodeId || _ancestors.at(-1) === nodeId);
  };

/** Every project, folder and result of the store; never the settings, which hold the user's logins. */
export const getAllDocsForGrid = ({ store }: ProjectContext) =>
  async function (): Promise<{ total_rows: number; rows: { id: string; rev: string; doc: object }[] }> {
    const rows: { id: string; rev: string; doc: object }[] = [];
    for await (const slice of store.list([{ type: 'project' }, { type: 'folder' }, { type: 'result' }]))
      for (const { document } of slice)
        if (isNode(document) || isResult(document)) rows.push({ id: document._id, rev: document._rev, doc: document });
    return { total_rows: rows.length, rows };
  };
