import { signal } from '@angular/core';

/** The forms that the project tree opens in its own place, also when a menu asks for one. */
export type ProjectForm = 'new' | 'clone' | 'rename' | 'folder';

export const projectForm = () => ({
  /** Tells also who asks for the form that is open. */
  projectForm: signal<ProjectForm | undefined>(undefined, { equal: () => false }),
});
