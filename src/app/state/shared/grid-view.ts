import { computed, signal } from '@angular/core';
import type { ResultsGridRow } from '#cdm';

export interface ShownColumn {
  field: string;
  headerName: string;
  /** Reports leave the same values blank that the grid shows as "--". */
  zeroAsDash?: boolean;
}

/** Rows and columns as the grid shows them, filtered and in its order: for reports and for previous and next. */
export function gridView() {
  const shownRows = signal<readonly ResultsGridRow[]>([]);
  const hiddenRows = signal(0);
  const shownColumns = signal<readonly ShownColumn[]>([]);
  const places = computed(() => new Map(shownRows().map((row, place) => [row.id, place])));

  return {
    /** The grid publishes here. */
    shownRows,
    /** How many more there are that the filters hide. */
    hiddenRows,
    shownColumns,
    getColumnCommonDefinations: shownColumns.asReadonly(),
    /** `rows` in the order of the grid. */
    sortDataAsPerGrid: (rows: readonly ResultsGridRow[]) =>
      [...rows].sort((one, other) => (places().get(one.id) ?? 0) - (places().get(other.id) ?? 0)),
    /** The row before (-1) or after (1) another one; none at the end. */
    neighbour(id: string | undefined, step: -1 | 1): ResultsGridRow | undefined {
      const place = id === undefined ? undefined : places().get(id);
      return place === undefined ? undefined : shownRows()[place + step];
    },
    expandMultiWavelengthRows,
  };
}

/** Power meter results with several wavelengths become a row for each. */
export const expandMultiWavelengthRows = (rows: readonly ResultsGridRow[]): ResultsGridRow[] =>
  rows.flatMap((row) => {
    const results = (row._measuredResults ?? []) as readonly Readonly<Record<string, unknown>>[];
    if (results.length < 2) return row;
    return results.map((result) => ({
      ...row,
      wavelength: result['wavelengthNm'],
      absolutePowerdBm: result['absolutePowerdBm'],
      absolutePowerpW: result['absolutePowerpW'],
      measuredLevel: result['measuredLevel'],
      absoluteTestStatus: result['absoluteTestStatus'],
      modulation: result['modulation'],
    }));
  });
