import { InjectionToken } from '@angular/core';
import { activeProject } from './projects/active-project.ts';
import { documentEdits } from './projects/document-edits.ts';
import { gridColumns } from './projects/grid-columns.ts';
import { projectChanges } from './projects/project-changes.ts';
import { projectData } from './projects/project-data.ts';
import { projectSettings } from './projects/project-settings.ts';
import { projectTree } from './projects/project-tree.ts';
import { resultDocuments } from './projects/result-documents.ts';
import { resultEdits } from './projects/result-edits.ts';
import { resultRows } from './projects/result-rows.ts';
import { resultSelection } from './projects/result-selection.ts';
import { resultTransfer } from './projects/result-transfer.ts';
import { runningImport } from './projects/running-import.ts';
import { storedChanges } from './projects/stored-changes.ts';

/** What the user works on: projects, the results of the active one, the selected result. */
function projects() {
  const changes = storedChanges();
  const tree = projectTree(changes);
  const active = activeProject(tree);
  const data = projectData();
  const rows = resultRows(active.getActiveNode, data, changes);
  const documents = resultDocuments();
  const selection = resultSelection(rows, documents);
  const settings = projectSettings(tree, active);
  return {
    ...tree,
    ...active,
    ...settings,
    ...changes,
    ...projectChanges(tree, active, changes),
    ...data,
    ...rows,
    ...documents,
    ...selection,
    ...resultEdits(changes),
    ...documentEdits(changes, selection),
    ...gridColumns(active, rows, selection, settings),
    ...resultTransfer(active, changes),
    ...runningImport(active, changes, selection),
  };
}
export type ProjectsService = ReturnType<typeof projects>;
export const ProjectsService = new InjectionToken('ProjectsService', { factory: projects });
