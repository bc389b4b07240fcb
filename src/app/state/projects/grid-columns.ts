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

/** The columns of the results grid as the active project has them, and their layout for each test type. */
export function gridColumns(
  { getActiveProject }: ActiveProject,
  { getRows }: ResultRows,
  { lastSelectedRow, selectedRows }: ResultSelection,
  { changeSettings, saveProjectSettings }: SavedSettings,
) {
  const columnsOf = (project: ProjectTreeNode | undefined) =>
    projectColumns(project?.settings.columns, project?.columnsOverlay);
  const getColumnsTable = computed(() => columnsOf(getActiveProject()), { equal: isSameJson }); // new column definitions cost the grid 0.3 s

  /** Test types whose columns are shown, that of the row selected last first. They stay when nothing is selected. */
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
  /** A type that was never arranged begins like another that was; older projects have one layout for all. */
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
    /** By group, of all test types. `shownTypes` decides which are seen. */
    getColumnsTable,
    showColumns,
    setColumnHideState: (category: string, name: string, enabled: boolean) =>
      showColumns([{ category, name, enabled }]),

    shownTypes,
    /** Among the rows, selected or not. */
    hasSeveralTypes: computed(() => testTypesOf(getRows()).length > 1),
    getLayout,
    /** Of the columns that are shown, in their order. */
    saveLayout(shown: readonly GridColumnState[]) {
      const type = shownTypes()[0];
      const layout = shown.map(({ colId, width, pinned }) => ({ colId, width, pinned }));
      if (type && !isSameJson(layout, getLayout()))
        void changeSettings({ gridColumnStates: { ...savedLayouts(), [type]: layout } });
    },
  };
}
