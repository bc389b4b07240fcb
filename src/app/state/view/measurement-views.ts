import { signal } from '@angular/core';
import type { MarkerReadings } from '#readings/trace/read-markers';

/** The tabs of OTDR and combined results. */
export type MeasurementTab = 'trace' | 'events' | 'il-orl' | 'link-map';

/** What one result's view leaves for the next one and for reports. */
export const measurementViews = () => ({
  /** The next result opens on the same tab. */
  selectedMeasurementTab: signal<MeasurementTab>('trace'),
  /** The trace chart's last ones; none before a trace was shown. */
  markerReadings: signal<MarkerReadings | undefined>(undefined),
});
