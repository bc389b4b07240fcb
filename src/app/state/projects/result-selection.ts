import { computed, linkedSignal, resource, signal } from '@angular/core';
import type { CDM, ResultsGridRow } from '#cdm';
import type { ResultDocuments } from './result-documents.ts';
import type { ResultRows } from './result-rows.ts';

/** What the user has selected in the grid, and the result that the details show. */
export function resultSelection(
  { getRows }: ResultRows,
  { getSelectedResultCDM }: Pick<ResultDocuments, 'getSelectedResultCDM'>,
) {
  const selectedIds = signal<readonly string[]>([]);
  const rowsById = computed(() => new Map(getRows().map((row) => [row.id, row])));
  /** As they stand in the grid now; rows that are gone are no longer selected. */
  const selectedRows = computed(() => selectedIds().flatMap((id) => rowsById().get(id) ?? []));

  /** Which of several selected results the details show; -1 is their summary. */
  const shownIndex = linkedSignal({ source: selectedIds, computation: () => -1 });
  /** Read again with every revision, whoever has written it. */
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
  /** Stays while the same result is read again after an edit, so that the details don't start anew. */
  const selectedResult = linkedSignal<{ id?: string; loaded?: CDM }, CDM | undefined>({
    source: () => ({ id: shown()?.id, loaded: document.hasValue() ? document.value() : undefined }),
    computation: ({ id, loaded }, previous) =>
      [loaded, previous?.value].find((cdm) => cdm !== undefined && cdm._docId === id),
  });

  return {
    findRow: (id: string) => rowsById().get(id),
    selectedRows,
    selectRows: (rows: readonly Pick<ResultsGridRow, 'id'>[]) => selectedIds.set(rows.map(({ id }) => id)),
    /** Also for a result that the next reload of the rows brings. */
    selectRowById: (id: string) => selectedIds.set([id]),
    shownIndex,

    /** Decoded once and shared: read-only. Who changes it asks for a copy (`getSelectedResultCDM`). */
    selectedResult: selectedResult.asReadonly(),
    isResultLoading: document.isLoading,
    /** Why the selected result can't be shown. */
    resultFailure: computed(() => document.error()?.message),
  };
}
export type ResultSelection = ReturnType<typeof resultSelection>;
