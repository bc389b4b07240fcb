import type { Signal, Type } from '@angular/core';
import type { CDM, TestType } from '#cdm';

/** Shows the measurements of a result. The document is shared with all other screens: read-only. */
export type MeasurementView = Type<{ readonly detailData: Signal<CDM> }>;

/** A connector with several fibres has a view of its own. */
export type ViewKey = TestType | 'fiberInspectionMpo';

const mpoLink = async () => (await import('./tier1/tier1-mpo.component.ts')).TestDetailMeasTier1MpoComponent;

/** The view of each test type, loaded when the first such result is shown. */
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

/** Loads the view of the most frequent results, so that the first one of them stands on screen as soon as the others. */
export async function preloadOtdrView(): Promise<void> {
  await views.OTDR();
}

/** Returns undefined for an inspection that holds no end face. */
export function viewKey({ tests: [test] }: CDM): ViewKey | undefined {
  if (test.type !== 'fiberInspection') return test.type;
  const endFaces = test.results.data?.endfaces?.length ?? 0;
  if (endFaces > 1) return 'fiberInspectionMpo';
  return endFaces === 1 ? test.type : undefined;
}
