import { columnsData, type ColumnDefinition, type ColumnGroup, type ColumnModel } from '#cdm';
import type { ColumnOverlay, ProjectSettings } from './documents.ts';

type Columns = readonly ColumnDefinition[];
type ListName = 'common' | 'measurements';

/** Whether a column is shown. */
export interface ColumnChoice {
  /** The key of the column's group and the name of its list, such as "OTDR.measurements". */
  category: string;
  name: string;
  enabled: boolean;
}

/**
 * Returns the columns of a project. The project only decides their order, and which are shown. Everything else comes
 * from the current catalogue, so projects that were saved with an older one don't need to be converted.
 */
export function projectColumns(
  saved: ProjectSettings['columns'],
  overlay: readonly ColumnOverlay[] = [],
  catalogue: ColumnModel = columnsData,
): ColumnModel {
  const model = mapGroups(catalogue, (columns, key, list) => {
    const savedColumns = saved?.[key]?.[list];
    return savedColumns ? inSavedOrder(columns, savedColumns) : columns;
  });
  if (saved) return model;
  // Older projects store only the hidden columns.
  return chooseColumns(
    model,
    overlay.map(({ category, group, metric }) => ({ category: `${category}.${group}`, name: metric, enabled: false })),
  );
}

function inSavedOrder(catalogue: Columns, saved: Columns): Columns {
  const remaining = new Map(catalogue.map((column) => [column.name, column]));
  const known = saved.flatMap(({ name, enabled }) => {
    const column = remaining.get(name);
    remaining.delete(name);
    return column ? [{ ...column, enabled }] : [];
  });
  return [...known, ...remaining.values()];
}

export function chooseColumns(model: ColumnModel, choices: readonly ColumnChoice[]): ColumnModel {
  const chosen = new Map(choices.map(({ category, name, enabled }) => [`${category}.${name}`, enabled]));
  return mapGroups(model, (columns, key, list) =>
    columns.map((column) => ({ ...column, enabled: chosen.get(`${key}.${list}.${column.name}`) ?? column.enabled })),
  );
}

function mapGroups(model: ColumnModel, change: (columns: Columns, key: string, list: ListName) => Columns) {
  const mapped = Object.entries(model).map(([key, group]): [string, ColumnGroup] => {
    const { common, measurements, ...rest } = group;
    return [
      key,
      {
        ...rest,
        ...(common && { common: change(common, key, 'common') }),
        ...(measurements && { measurements: change(measurements, key, 'measurements') }),
      },
    ];
  });
  return Object.fromEntries(mapped);
}
