import { columnsData, type ColumnDefinition, type ColumnType, type ResultsGridRow } from '#cdm';
import { projectColumns } from '#bridge/project-columns';
import type { ShownColumn } from '#bridge/reports';
import type { ReportOrder } from '../report-order.ts';

/** Returns the columns of the user's grid, or by default those that the project shows for the types of the rows. */
export function shownColumns(
  { columns = [], settings }: Pick<ReportOrder, 'columns' | 'settings'>,
  rows: readonly ResultsGridRow[],
): readonly ShownColumn[] {
  const validColumns = columns.filter(({ field, headerName }) => field.trim() && headerName.trim());
  if (validColumns.length) return validColumns;
  const types = new Set(rows.map(({ TestId }) => TestId));
  return Object.entries(projectColumns(settings.columns)).flatMap(([key, { common = [], measurements = [] }]) => [
    ...enabledColumns(common),
    ...(types.has(key) ? enabledColumns(measurements, key) : []),
  ]);
}

const enabledColumns = (columns: readonly ColumnDefinition[], testType?: string): ShownColumn[] =>
  columns
    .filter(({ enabled }) => enabled)
    .map(({ name, header, zeroAsDash }) => ({ field: name, testType, headerName: header, zeroAsDash }));

/** Returns the definition of a column in the catalogue. */
export function definitionOf({ field, testType }: ShownColumn): ColumnDefinition | undefined {
  const { common, measurements } = columnsData[testType ?? 'Common'] ?? {};
  return (common ?? measurements)?.find(({ name }) => name === field);
}
export const columnType = (column: ShownColumn): ColumnType | undefined => definitionOf(column)?.type;
