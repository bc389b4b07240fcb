import { inject, Injector, runInInjectionContext } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { loadEarly } from '#kit/work/load-early';
import { ProjectsService } from '../state/projects.service.ts';
import { SharedService, type ProjectForm } from '../state/view/shared.service.ts';

export function projectActions() {
  const shared = inject(SharedService);
  const projects = inject(ProjectsService);
  const dialogs = inject(MatDialog);
  const injector = inject(Injector);
  const loadExport = loadEarly(() => import('./archive/export-project-progress.component.ts'));
  const loadDeletion = loadEarly(() => import('./delete-project.component.ts'));

  /** Opens a form in the project tree, and makes the tree visible for it. */
  function openForm(form: ProjectForm) {
    shared.isExpanded.set(false); // maximised details hide the tree
    shared.isNavigationCollapsed.set(false);
    shared.projectForm.set(form);
  }

  async function exportProject(remove: boolean) {
    const project = projects.getActiveProject();
    const { ExportProjectProgressComponent } = await loadExport();
    if (project) dialogs.open(ExportProjectProgressComponent, { data: { project, remove } });
  }

  return {
    'project-new': () => openForm('new'),
    'project-clone': () => openForm('clone'),
    'project-rename': () => openForm('rename'),
    'project-export': () => exportProject(false),
    'project-archive': () => exportProject(true),
    async 'project-import'() {
      const { importProject } = await import('./archive/import-project.ts');
      await runInInjectionContext(injector, importProject);
    },
    async 'project-delete'() {
      const node = projects.getActiveNode();
      const { DeleteProjectComponent } = await loadDeletion();
      if (node) dialogs.open(DeleteProjectComponent, { data: node });
    },
  };
}
