import type { Signal, Type } from '@angular/core';
import type { CDM, TestType } from '#cdm';

/** A component that shows the measurements of a result. It must not change the document, which all screens share. */
export type MeasurementView = Type<{ readonly detailData: Signal<CDM> }>;

/** The test type, except that inspections of several end faces have their own view. */
export type ViewKey = TestType | 'fiberInspectionMpo';

const mpoLink = async () => (await import('./tier1/tier1-mpo.component.ts')).TestDetailMeasTier1MpoComponent;

/** The view of each test type. It is loaded when the first such result is shown. */
export const views: Readonly<Record<ViewKey, () => Promise<MeasurementView>>> = {
  OTDR: async () => (await import('../otdr/otdr.component.ts')).TestMeasurementOtdrComponent,
  ravlin: async () => (await import('../otdr/combined.component.ts')).TestDetailMeasRvlnComponent,
  fiberInspection: async () =>
    (await import('./inspection/inspection.component.ts')).TestMeasurementInspectionComponent,
  fiberInspectionMpo: async () =>
    (await import('./inspection/inspection-mpo.component.ts')).TestDetailMeasInspectionMpoComponent,
  tier1: async () => (await import('./tier1/tier1.component.ts')).TestDetailMeasTier1Component,
  tier1mpo: mpoLink,
  tier1mporeference: mpoLink,
  opticalloss: async () => (await import('./power/loss.component.ts')).TestMeasurementOpticalLossComponent,
  powermeter: async () =>
    (await import('./power/power-meter.component.ts')).TestDetailMeasurementResultOpticalPowerComponent,
  opticalpowermpo: async () => (await import('./power/mpo-power.component.ts')).TestDetailMeasOpticalPowerMpoComponent,
  ap: async () => (await import('./spectral/attenuation.component.ts')).TestMeasurementApComponent,
  cd: async () => (await import('./spectral/dispersion.component.ts')).TestMeasurementCdComponent,
  pmd: async () => (await import('./spectral/pmd.component.ts')).TestMeasurementPmdComponent,
  ontdetection: async () => (await import('./pon/ont-detection.component.ts')).TestDetailMeasOntDetectonComponent,
  clarpon: async () => (await import('./pon/pon-test.component.ts')).TestDetailMeasurementResultClarponComponent,
};

/** Loads the view of the most frequent results early, so that the first of them appears as fast as the next ones. */
export async function preloadOtdrView(): Promise<void> {
  await views.OTDR();
}

/** Returns undefined for an inspection without end faces, which has no view. */
export function viewKey({ tests: [test] }: CDM): ViewKey | undefined {
  if (test.type !== 'fiberInspection') return test.type;
  const endFaces = test.results.data?.endfaces?.length ?? 0;
  if (endFaces > 1) return 'fiberInspectionMpo';
  return endFaces === 1 ? test.type : undefined;
}
