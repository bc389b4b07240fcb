import type { Signal, Type } from '@angular/core';
import type { CDM, TestType } from '#cdm';

/** Shows the measurements of a result. The document is shared with all other screens: read-only. */
export type MeasurementView = Type<{ readonly detailData: Signal<CDM> }>;

/** A connector with several fibres has a view of its own. */
export type ViewKey = TestType | 'fiberInspection of several';

/** The view of each test type, loaded when the first such result is shown. */
export const views: Partial<Record<ViewKey, () => Promise<MeasurementView>>> = {
  OTDR: async () => (await import('../otdr/otdr.component.ts')).TestMeasurementOtdrComponent,
  ravlin: async () => (await import('../otdr/combined.component.ts')).TestDetailMeasRvlnComponent,
  fiberInspection: async () =>
    (await import('./inspection/inspection.component.ts')).TestMeasurementInspectionComponent,
  tier1: async () => (await import('./tier1/tier1.component.ts')).TestDetailMeasTier1Component,
};

/** Loads the view of the most frequent results, so that the first one of them stands on screen as soon as the others. */
export const loadUsualView = async () => void (await views.OTDR?.());

/** Nothing for an inspection that holds no end face. */
export function viewKey({ tests: [test] }: CDM): ViewKey | undefined {
  if (test.type !== 'fiberInspection') return test.type;
  const endFaces = test.results.data?.endfaces?.length ?? 0;
  if (endFaces > 1) return 'fiberInspection of several';
  return endFaces === 1 ? test.type : undefined;
}
