import { computed, signal } from '@angular/core';
import { expandMultiWavelengthRows, type ResultsGridRow } from '#cdm';
import type { ShownColumn } from '#bridge/reports';

/** Rows and columns as the grid shows them, filtered and in its order: for reports and for previous and next. */
export function gridView() {
  const shownRows = signal<readonly ResultsGridRow[]>([]);
  const hiddenRows = signal(0);
  const shownColumns = signal<readonly ShownColumn[]>([]);
  const indexById = computed(() => new Map(shownRows().map((row, index) => [row.id, index])));

  return {
    /** The grid publishes here. */
    shownRows,
    /** How many more there are that the filters hide. */
    hiddenRows,
    shownColumns,
    getColumnCommonDefinations: shownColumns.asReadonly(),
    /** `rows` in the order of the grid. */
    sortDataAsPerGrid: (rows: readonly ResultsGridRow[]) =>
      [...rows].sort((one, other) => (indexById().get(one.id) ?? 0) - (indexById().get(other.id) ?? 0)),
    /** The row before (-1) or after (1) another one; none at the end. */
    neighbour(id: string | undefined, step: -1 | 1): ResultsGridRow | undefined {
      const index = id === undefined ? undefined : indexById().get(id);
      return index === undefined ? undefined : shownRows()[index + step];
    },
    expandMultiWavelengthRows,
  };
}
