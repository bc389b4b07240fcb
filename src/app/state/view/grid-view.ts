import { computed, signal } from '@angular/core';
import { expandMultiWavelengthRows, type ResultsGridRow } from '#cdm';
import type { ShownColumn } from '#bridge/reports';

/** The rows and columns that the grid shows, filtered and in its order. Reports and "Previous" and "Next" use them. */
export function gridView() {
  const shownRows = signal<readonly ResultsGridRow[]>([]);
  const hiddenRows = signal(0);
  const shownColumns = signal<readonly ShownColumn[]>([]);
  const indexById = computed(() => new Map(shownRows().map((row, index) => [row.id, index])));

  return {
    /** The grid sets `shownRows`, `hiddenRows` and `shownColumns`. */
    shownRows,
    /** How many rows the filters hide. */
    hiddenRows,
    shownColumns,
    getColumnCommonDefinations: shownColumns.asReadonly(),
    /** Returns `rows` in the order of the grid. */
    sortDataAsPerGrid: (rows: readonly ResultsGridRow[]) =>
      [...rows].sort((one, other) => (indexById().get(one.id) ?? 0) - (indexById().get(other.id) ?? 0)),
    /** Returns the row before (-1) or after (1) another one, or undefined at either end. */
    neighbour(id: string | undefined, step: -1 | 1): ResultsGridRow | undefined {
      const index = id === undefined ? undefined : indexById().get(id);
      return index === undefined ? undefined : shownRows()[index + step];
    },
    expandMultiWavelengthRows,
  };
}
