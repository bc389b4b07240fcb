import { InjectionToken } from '@angular/core';
import { gridView } from './shared/grid-view.ts';
import { measurementViews } from './shared/measurement-views.ts';
import { projectForm } from './shared/project-form.ts';
import { workspaceLayout } from './shared/workspace-layout.ts';

/** What screens that don't contain each other share of how they look. */
const shared = () => ({ ...workspaceLayout(), ...gridView(), ...measurementViews(), ...projectForm() });
export type SharedService = ReturnType<typeof shared>;
export const SharedService = new InjectionToken('SharedService', { factory: shared });
