import { computed, linkedSignal, type Signal } from '@angular/core';
import type { ResultsGridRow } from '#cdm';
import type { GridColumnState, ProjectTreeNode } from '#bridge/db';
import { chooseColumns, projectColumns, type ColumnChoice } from '#bridge/project-columns';
import type { ActiveProject } from './active-project.ts';
import type { SavedSettings } from './project-settings.ts';
import type { ResultRows } from './result-rows.ts';
import type { ResultSelection } from './result-selection.ts';

type Types = readonly string[];
const typesOf = (rows: readonly ResultsGridRow[]): Types => [...new Set(rows.map(({ TestId }) => TestId))];
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** The columns of the results grid as the active project has them, and their layout for each test type. */
export function gridColumns(
  { getActiveProject }: ActiveProject,
  { getRows }: ResultRows,
  { lastSelectedRow, selectedRows }: ResultSelection,
  { changeSettings, saveProjectSettings }: SavedSettings,
) {
  const columnsOf = (project: ProjectTreeNode | undefined) =>
    projectColumns(project?.settings.columns, project?.columnsOverlay);
  const getColumnsTable = computed(() => columnsOf(getActiveProject()), { equal: isSame }); // new column definitions cost the grid 0.3 s

  /** Test types whose columns are shown, that of the row selected last first. They stay when nothing is selected. */
  const shownTypes: Signal<Types> = linkedSignal<Types, Types>({
    source: () => typesOf([lastSelectedRow() ?? [], selectedRows()].flat()),
    computation(selected, previous) {
      const before = previous?.value ?? [];
      if (!selected.length) return before.length && getRows().length ? before : typesOf(getRows());
      return isSame([...selected].sort(), [...before].sort()) ? before : selected;
    },
  });

  const layouts = () => getActiveProject()?.settings.gridColumnStates ?? {};
  /** A type that was never arranged begins like another that was; older projects have one layout for all. */
  const getLayout = computed<readonly GridColumnState[]>(
    () =>
      layouts()[shownTypes()[0] ?? ''] ??
      Object.values(layouts()).at(-1) ??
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
    hasSeveralTypes: computed(() => typesOf(getRows()).length > 1),
    getLayout,
    /** Of the columns that are shown, in their order. */
    saveLayout(shown: readonly GridColumnState[]) {
      const type = shownTypes()[0];
      const layout = shown.map(({ colId, width, pinned }) => ({ colId, width, pinned }));
      if (type && !isSame(layout, getLayout()))
        void changeSettings({ gridColumnStates: { ...layouts(), [type]: layout } });
    },
  };
}
