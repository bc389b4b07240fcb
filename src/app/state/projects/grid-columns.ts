import { computed, linkedSignal, type Signal } from '@angular/core';
import type { ResultsGridRow } from '#cdm';
import type { GridColumnState, ProjectTreeNode } from '#bridge/db';
import { chooseColumns, projectColumns, type ColumnChoice } from '#bridge/project-columns';
import type { ActiveProject } from './active-project.ts';
import type { SavedSettings } from './project-settings.ts';
import type { ResultRows } from './result-rows.ts';
import type { ResultSelection } from './result-selection.ts';

type TestTypes = readonly string[];
const testTypesOf = (rows: readonly ResultsGridRow[]): TestTypes => [...new Set(rows.map(({ TestId }) => TestId))];
const isSameJson = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** The columns of the results grid in the active project, and their layout for each test type. */
export function gridColumns(
  { getActiveProject }: ActiveProject,
  { getRows }: ResultRows,
  { lastSelectedRow, selectedRows }: ResultSelection,
  { changeSettings, saveProjectSettings }: SavedSettings,
) {
  const columnsOf = (project: ProjectTreeNode | undefined) =>
    projectColumns(project?.settings.columns, project?.columnsOverlay);
  /** Changes only when the columns do, because the grid takes 0.3 s for new column definitions. */
  const getColumnsTable = computed(() => columnsOf(getActiveProject()), { equal: isSameJson });

  /**
   * The test types whose columns are shown, beginning with the type of the last selected row. When the user deselects
   * all rows, the same types stay.
   */
  const shownTypes: Signal<TestTypes> = linkedSignal<TestTypes, TestTypes>({
    source: () => testTypesOf([lastSelectedRow() ?? [], selectedRows()].flat()),
    computation(selectedTypes, previous) {
      const previousTypes = previous?.value ?? [];
      if (!selectedTypes.length)
        return previousTypes.length && getRows().length ? previousTypes : testTypesOf(getRows());
      return isSameJson([...selectedTypes].sort(), [...previousTypes].sort()) ? previousTypes : selectedTypes;
    },
  });

  const savedLayouts = () => getActiveProject()?.settings.gridColumnStates ?? {};
  /**
   * The saved layout for the first of `shownTypes`. If the user has never arranged its columns, the layout of another
   * type is used. Older projects have one layout for all types.
   */
  const getLayout = computed<readonly GridColumnState[]>(
    () =>
      savedLayouts()[shownTypes()[0] ?? ''] ??
      Object.values(savedLayouts()).at(-1) ??
      getActiveProject()?.settings.gridColumnState ??
      [],
  );

  const showColumns = (choices: readonly ColumnChoice[], project = getActiveProject()) =>
    saveProjectSettings(project, { settings: { columns: chooseColumns(columnsOf(project), choices) } });

  return {
    /** The columns of all test types, by group. The grid shows those of `shownTypes`. */
    getColumnsTable,
    showColumns,
    setColumnHideState: (category: string, name: string, enabled: boolean) =>
      showColumns([{ category, name, enabled }]),

    shownTypes,
    /** Whether the rows have several test types, no matter which are selected. */
    hasSeveralTypes: computed(() => testTypesOf(getRows()).length > 1),
    getLayout,
    /** Saves the layout of the first shown type. `shown` has the shown columns in their order. */
    saveLayout(shown: readonly GridColumnState[]) {
      const type = shownTypes()[0];
      const layout = shown.map(({ colId, width, pinned }) => ({ colId, width, pinned }));
      if (type && !isSameJson(layout, getLayout()))
        void changeSettings({ gridColumnStates: { ...savedLayouts(), [type]: layout } });
    },
  };
}
