import { inject } from '@angular/core';
import { SharedService } from '../state/shared.service.ts';
import type { ProjectForm } from '../state/shared/project-form.ts';

/** The forms stand in the project tree, which opens for them. */
export function projectActions() {
  const shared = inject(SharedService);
  const open = (form: ProjectForm) => () => {
    shared.isExpanded.set(false); // maximised details hide the tree
    shared.isNavigationCollapsed.set(false);
    shared.projectForm.set(form);
  };
  return { 'project-new': open('new'), 'project-clone': open('clone'), 'project-rename': open('rename') };
}
