import { computed, linkedSignal, resource, signal } from '@angular/core';
import type { CDM, ResultsGridRow } from '#cdm';
import { openingResult } from './opening-result.ts';
import type { ResultDocuments } from './result-documents.ts';
import type { ResultRows } from './result-rows.ts';

/** The results that the user has selected in the grid, and the one that the details show. */
export function resultSelection(
  { getRows }: ResultRows,
  { getSelectedResultCDM }: Pick<ResultDocuments, 'getSelectedResultCDM'>,
) {
  const selectedIds = signal<readonly string[]>([]);
  const lastSelectedId = signal<string | undefined>(undefined);
  const rowsById = computed(() => new Map(getRows().map((row) => [row.id, row])));
  /** The current rows of the selected results, in the order of the grid. Rows that are gone are no longer selected. */
  const selectedRows = computed(() => selectedIds().flatMap((id) => rowsById().get(id) ?? []));

  /**
   * When several results are selected: the one that the details show, or undefined for the summary of all. Sorting the
   * grid doesn't change it.
   */
  const shownId = linkedSignal<readonly string[], string | undefined>({
    source: selectedIds,
    computation: (ids, previous) =>
      ids.length === previous?.source.length && ids.includes(previous.value ?? '') ? previous.value : undefined,
  });
  /** The index of the result `shownId` in `selectedRows`, or -1 if the details show the only result or the summary. */
  const shownIndex = computed(() => selectedRows().findIndex(({ id }) => id === shownId()));
  /**
   * The row whose document the details show. The document is loaded again for every new revision, no matter which part
   * of the program has written it.
   */
  const shown = computed(() => selectedRows()[selectedRows().length === 1 ? 0 : shownIndex()], {
    equal: (one, other) => one?.id === other?.id && one?.rev === other?.rev,
  });

  const document = resource({
    params: shown,
    loader: async ({ params }) => {
      const cdm = await getSelectedResultCDM(params);
      if (!cdm) throw new Error($localize`This result can't be read. It may have been deleted.`);
      return cdm;
    },
  });
  /**
   * The document that the details show. After an edit the old one stays until the new one is loaded, so that the
   * details keep their state.
   */
  const selectedResult = linkedSignal<{ id?: string; loaded?: CDM }, CDM | undefined>({
    source: () => ({ id: shown()?.id, loaded: document.hasValue() ? document.value() : undefined }),
    computation: ({ id, loaded }, previous) =>
      [loaded, previous?.value].find((cdm) => cdm !== undefined && cdm._docId === id),
  });

  return {
    ...openingResult(() => shown()?.id, document.isLoading),
    findRow: (id: string) => rowsById().get(id),
    selectedRows,
    /** The row that the user has selected last. */
    lastSelectedRow: computed(() => selectedRows().find(({ id }) => id === lastSelectedId()) ?? selectedRows().at(-1)),
    selectRows(rows: readonly Pick<ResultsGridRow, 'id'>[], last?: Pick<ResultsGridRow, 'id'>) {
      selectedIds.set(rows.map(({ id }) => id));
      lastSelectedId.set(last?.id);
    },
    /** Selects a result, even if its row isn't loaded yet. */
    selectRowById: (id: string) => selectedIds.set([id]),
    shownIndex,
    showSelected: (index: number) => shownId.set(selectedRows()[index]?.id),

    /** All views share this document, so don't change it. `getSelectedResultCDM` returns a copy. */
    selectedResult: selectedResult.asReadonly(),
    isResultLoading: document.isLoading,
    /** Why the selected result can't be shown. */
    resultFailure: computed(() => document.error()?.message),
  };
}
export type ResultSelection = ReturnType<typeof resultSelection>;
