import { InjectionToken } from '@angular/core';
import { gridView } from './grid-view.ts';
import { measurementViews } from './measurement-views.ts';
import { projectForm } from './project-form.ts';
import { workspaceLayout } from './workspace-layout.ts';

/** What screens that don't contain each other share of how they look. */
const shared = () => ({ ...workspaceLayout(), ...gridView(), ...measurementViews(), ...projectForm() });
export type SharedService = ReturnType<typeof shared>;
export const SharedService = new InjectionToken('SharedService', { factory: shared });
