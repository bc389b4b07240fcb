import type { CombinedTest } from './results/combined.ts';
import type { AttenuationProfileTest, ChromaticDispersionTest, PmdTest } from './results/dispersion.ts';
import type { InspectionTest } from './results/inspection.ts';
import type { OpticalLossTest, OpticalPowerMpoTest, PowerMeterTest } from './results/loss-and-power.ts';
import type { OtdrTest } from './results/otdr.ts';
import type { ClarponTest, OntDetectionTest } from './results/pon.ts';
import type { Tier1MpoReferenceTest, Tier1MpoTest, Tier1Test } from './results/tier1.ts';

/** A test of any type. Its `type` tells which results it has. */
export type CdmTest =
  | OtdrTest
  | PmdTest
  | ClarponTest
  | Tier1Test
  | Tier1MpoTest
  | Tier1MpoReferenceTest
  | CombinedTest
  | InspectionTest
  | OntDetectionTest
  | OpticalLossTest
  | PowerMeterTest
  | OpticalPowerMpoTest
  | ChromaticDispersionTest
  | AttenuationProfileTest;

/** The key of a test type, as in `tests[0].type`. Its letter case matters. */
export type TestType = CdmTest['type'];

/** The test types that Lumatrace supports. */
export const testTypes: Readonly<Record<TestType, { readonly label: string }>> = {
  OTDR: { label: 'OTDR' },
  pmd: { label: 'Polarization Mode Dispersion' },
  clarpon: { label: 'PON Test' },
  tier1: { label: 'Tier 1' },
  tier1mpo: { label: 'Tier 1 MPO' },
  tier1mporeference: { label: 'Tier 1 MPO Reference' },
  ravlin: { label: 'OTDR + IL/ORL' },
  fiberInspection: { label: 'Fiber Inspection' },
  ontdetection: { label: 'ONT Detection' },
  opticalloss: { label: 'Optical Loss' },
  powermeter: { label: 'Power Meter' },
  opticalpowermpo: { label: 'Optical Power MPO' },
  cd: { label: 'Chromatic Dispersion' },
  ap: { label: 'Attenuation Profile' },
};

export const isTestType = (type: unknown): type is TestType =>
  typeof type === 'string' && Object.hasOwn(testTypes, type);
