import { InjectionToken, signal } from '@angular/core';
import type { MarkerReadings } from '#readings/trace/read-markers';
import { gridView } from './grid-view.ts';
import { workspaceLayout } from './workspace-layout.ts';

/** The forms that the project tree opens in its own place, also when a menu asks for one. */
export type ProjectForm = 'new' | 'clone' | 'rename' | 'folder';

/** What screens that don't contain each other share of how they look. */
const shared = () => ({
  ...workspaceLayout(),
  ...gridView(),
  /** Of OTDR and combined results: the next one opens on the same tab. */
  selectedMeasurementTab: signal<'trace' | 'events' | 'il-orl' | 'link-map'>('trace'),
  /** The trace chart's last ones; none before a trace was shown. */
  markerReadings: signal<MarkerReadings | undefined>(undefined),
  /** Tells also who asks for the form that is open. */
  projectForm: signal<ProjectForm | undefined>(undefined, { equal: () => false }),
});
export type SharedService = ReturnType<typeof shared>;
export const SharedService = new InjectionToken('SharedService', { factory: shared });
