import { formatNumber } from '@angular/common';
import type { ColDef, ValueFormatterParams } from 'ag-grid-community';
import { timeText } from '../dates/time-text.ts';
import { statusClass, verdictWord } from '../status/status.ts';

/** What the grid passes to the formatters of its columns. */
export interface GridContext {
  readonly locale: string;
}

export interface ColumnOptions {
  /** In pixels. When absent, it depends on the text of the header. */
  width?: number;
  /** Digits after the point. When absent, numbers are shown as they are stored. */
  decimals?: number;
  /** Returns the text of a value. Not called for missing values. */
  format?: (value: unknown, locale: string) => string;
  /** Lets the user change values by a double click, by F2 or by typing. */
  editable?: boolean;
}

const isMissing = (value: unknown) => value === undefined || value === null || value === '' || value === '--';

/**
 * Returns functions that define table columns, with their format, alignment and text for missing values. `headerRoom`
 * is the width in pixels of what is beside the text of a header.
 */
export function columnsFor<Row>(headerRoom = 32) {
  type Field = Extract<keyof Row, string>;

  function column(field: Field, headerName: string, options: ColumnOptions, cellClass: string): ColDef<Row> {
    const { width, decimals, format, editable } = options;
    return {
      colId: field,
      headerName,
      headerTooltip: headerName,
      editable,
      width: width ?? Math.max(64, headerName.length * 7 + headerRoom),
      // not `field`: the grid would read a name with a dot as a path
      valueGetter: ({ data }) => (isMissing(data?.[field]) ? undefined : data?.[field]),
      valueFormatter: ({ value, context }: ValueFormatterParams<Row, unknown, GridContext>) => {
        if (isMissing(value)) return '--';
        if (format) return format(value, context.locale);
        if (decimals === undefined || !Number.isFinite(Number(value))) return String(value);
        const text = formatNumber(Number(value), context.locale, `1.${decimals}-${decimals}`);
        return text.replaceAll('\u202f', '\u00a0'); // our font has no narrow blank
      },
      tooltipValueGetter: ({ valueFormatted }) => valueFormatted,
      cellClass: ({ value }) => [cellClass, isMissing(value) ? 'kit-missing' : ''],
    };
  }

  return {
    text: (field: Field, header: string, options: ColumnOptions = {}) => column(field, header, options, ''),
    number: (field: Field, header: string, options: ColumnOptions = {}): ColDef<Row> => ({
      ...column(field, header, options, 'ag-right-aligned-cell'),
      headerClass: 'ag-right-aligned-header',
    }),
    /** For texts in ISO 8601 and milliseconds since 1970. */
    time: (field: Field, header: string, options: ColumnOptions = {}) =>
      column(field, header, { width: 160, format: timeText, ...options }, ''),
    status: (field: Field, header: string, options: ColumnOptions = {}): ColDef<Row> => ({
      ...column(field, header, options, ''),
      valueGetter: ({ data }) => verdictWord(data?.[field]),
      cellClass: ({ value }) => statusClass(value),
    }),
  };
}
