import type { ColDef, ColGroupDef, ITextFilterParams, IDateFilterParams } from 'ag-grid-community';
import type { ColumnDefinition, ColumnModel, DistanceUnit, ResultsGridRow } from '#cdm';
import { columnsFor } from '#kit/grid/columns-for';
import { translate } from '../language/translate.ts';
import { numberFilter } from './number-filter.ts';
import {
  bytesText,
  directionText,
  isNotDetermined,
  lengthText,
  numberText,
  shownLength,
  timeText,
} from './cell-texts.ts';

export interface CellFormat {
  locale: string;
  unit: DistanceUnit;
}
type Column = ColDef<ResultsGridRow>;

const { text, number, status } = columnsFor<ResultsGridRow>();
const textFilter: ITextFilterParams = {
  filterOptions: ['contains', 'notContains', 'equals', 'startsWith', 'endsWith'],
};
const editable = new Set(['Location', 'site', 'technician']);
/** Of columns whose values are longer than their header. */
const widths: Readonly<Record<string, number>> = {
  Location: 160,
  Test: 110,
  site: 110,
  technician: 100,
  device: 130,
  serialNo: 120,
  workOrderId: 120,
};
const idPart = (name: string) => name.toLowerCase().replace(/\s+/g, '_');

/** A group for "Common" and one for each test type; a column's id never changes, layouts are kept by it. */
export const columnDefinitions = (model: ColumnModel, format: CellFormat): ColGroupDef<ResultsGridRow>[] =>
  Object.entries(model).map(([key, { name, common, measurements = [] }]) => ({
    groupId: key,
    headerName: translate(name),
    headerClass: common ? undefined : 'kit-group-start',
    children: common
      ? common.map((column) => ({
          ...cell(column, format),
          ...(widths[column.name] && { width: widths[column.name] }),
          colId: `common_${column.name.toLowerCase()}`,
          editable: editable.has(column.name),
          initialSort: column.name === 'Timestamp' ? 'desc' : undefined,
          hide: !column.enabled,
          context: reported(column),
        }))
      : startGroup(
          measurements.map((column) => ({
            ...ofType(key, cell(column, format)),
            colId: `${idPart(key)}_${idPart(column.name)}`,
            hide: !column.enabled,
            context: reported(column),
          })),
        ),
  }));

/** What reports need to know of a column. */
const reported = ({ name, zeroAsDash }: ColumnDefinition) => ({ field: name, zeroAsDash });

/** A line stands before the first column of a group. */
function startGroup(columns: Column[]): Column[] {
  const first = columns.findIndex(({ hide }) => !hide);
  return columns.map((column, place) => {
    const { cellClass, headerClass } = column;
    if (place !== first || typeof cellClass !== 'function') return column;
    return {
      ...column,
      headerClass: [headerClass, 'kit-group-start'].flat().filter((each) => typeof each === 'string'),
      cellClass: (cell) => [cellClass(cell), 'kit-group-start'].flat().filter((each) => typeof each === 'string'),
    };
  });
}

/** Test types share names of fields: a row fills only the columns of its own type. */
function ofType(type: string, column: Column): Column {
  const { valueGetter } = column;
  return {
    ...column,
    valueGetter: (params) =>
      params.data?.TestId === type && typeof valueGetter === 'function' ? valueGetter(params) : undefined,
  };
}

function cell(
  { name, header: english, type, decimals = 2, zeroAsDash }: ColumnDefinition,
  { locale, unit }: CellFormat,
): Column {
  const header = translate(english);
  switch (type) {
    case 'datetime':
    case 'ISOdateTime':
      return {
        ...text(name, header, { width: 160, format: (value) => timeText(value, locale) }),
        filter: 'agDateColumnFilter',
        filterParams: dateFilter,
      };
    case 'status':
      return { ...status(name, header), ...filteredText };
    case 'number':
      return {
        ...number(name, header, { format: (value) => numberText(value, decimals, locale) }),
        valueGetter: ({ data }) => (zeroAsDash && isNotDetermined(data?.[name]) ? undefined : data?.[name]),
        ...filteredNumber(locale),
      };
    case 'length':
      return {
        ...number(name, `${header} (${unit})`, { format: (value) => lengthText(value, name, unit, locale) }),
        ...filteredNumber(locale),
        filterValueGetter: ({ data }) => data?.[name] && shownLength(data[name], name, unit),
      };
    case 'hexString':
      return text(name, header, { format: bytesText });
    case 'toUpperString':
      return { ...text(name, header, { format: (value) => String(value).toUpperCase() }), ...filteredText };
    default:
      return {
        ...text(name, header, name === 'direction' ? { format: (value, row) => directionText(value, row.Test) } : {}),
        ...filteredText,
      };
  }
}

const filteredNumber = (locale: string): Column => ({
  filter: 'agNumberColumnFilter',
  filterParams: numberFilter(locale),
});
const filteredText = { filter: 'agTextColumnFilter', filterParams: textFilter } as const;

/** Compares calendar days; what has no time is earlier than any. */
const dateFilter: IDateFilterParams = {
  buttons: ['reset', 'apply'],
  closeOnApply: true,
  comparator(filterDay: Date, value: unknown) {
    const time = new Date(String(value ?? ''));
    return Number.isNaN(time.getTime()) ? -1 : time.setHours(0, 0, 0, 0) - filterDay.getTime();
  },
};
