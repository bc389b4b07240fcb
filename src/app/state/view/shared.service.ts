import { InjectionToken, signal } from '@angular/core';
import type { MarkerReadings } from '#readings/trace/read-markers';
import { gridView } from './grid-view.ts';
import { workspaceLayout } from './workspace-layout.ts';

/** The forms that open in or below the project tree. Menus can open them too. */
export type ProjectForm = 'new' | 'clone' | 'rename' | 'folder';

/** State of the view that components share although neither contains the other. */
const shared = () => ({
  ...workspaceLayout(),
  ...gridView(),
  /** The open tab of OTDR and combined results. The next result opens on the same one. */
  selectedMeasurementTab: signal<'trace' | 'events' | 'il-orl' | 'link-map'>('trace'),
  /** The last readings of the trace chart's markers, or undefined when no trace has been shown yet. */
  markerReadings: signal<MarkerReadings | undefined>(undefined),
  /** The open form. Setting the same form again also notifies, so that the open form gets the focus. */
  projectForm: signal<ProjectForm | undefined>(undefined, { equal: () => false }),
});
export type SharedService = ReturnType<typeof shared>;
export const SharedService = new InjectionToken('SharedService', { factory: shared });
