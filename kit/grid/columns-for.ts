import { formatNumber } from '@angular/common';
import type { ColDef, ValueFormatterParams } from 'ag-grid-community';
import { timeText } from '../dates/time-text.ts';
import { statusClass, verdictWord } from '../status/status.ts';

/** What the formats of columns may need. */
export interface GridContext {
  readonly locale: string;
}

export interface ColumnOptions {
  /** In pixels; without one the header's text decides. */
  width?: number;
  /** Digits after the point; without them a number is shown as it stands. */
  decimals?: number;
  /** Replaces the usual text of a value that is there. */
  format?: (value: unknown, locale: string) => string;
  /** A double click, F2 or typing changes the value. */
  editable?: boolean;
}

const isMissing = (value: unknown) => value === undefined || value === null || value === '' || value === '--';

/**
 * Builders of table columns: they know formats, alignment and how a missing value looks. `headerRoom` is for what stands
 * beside a header's text, in pixels.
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
      valueGetter: ({ data }) => (isMissing(data?.[field]) ? undefined : data?.[field]), // a field's name may hold a dot
      valueFormatter: ({ value, context }: ValueFormatterParams<Row, unknown, GridContext>) => {
        if (isMissing(value)) return '--';
        if (format) return format(value, context.locale);
        if (decimals === undefined || !Number.isFinite(Number(value))) return String(value);
        const text = formatNumber(Number(value), context.locale, `1.${decimals}-${decimals}`);
        return text.replaceAll('\u202f', '\u00a0'); // our font lacks the narrow blank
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
    /** Takes texts in ISO 8601 and milliseconds since 1970. */
    time: (field: Field, header: string, options: ColumnOptions = {}) =>
      column(field, header, { width: 160, format: timeText, ...options }, ''),
    status: (field: Field, header: string, options: ColumnOptions = {}): ColDef<Row> => ({
      ...column(field, header, options, ''),
      valueGetter: ({ data }) => verdictWord(data?.[field]),
      cellClass: ({ value }) => statusClass(value),
    }),
  };
}
