import {
  applyWavelengthDisplaySettingsToCdm,
  normalizeDistanceUnits,
  type CDM,
  type CdmTest,
  type TestType,
} from '#cdm';
import type { ProjectSettings } from '#bridge/db';
import { createHeader } from './create-header.ts';
import { fiberInspectionBlock } from './fiber-inspection-block.ts';
import type { CsvUnits } from './lines.ts';
import { opticalLossBlock, opticalPowerBlock, opticalPowerMpoBlock } from './loss-and-power-blocks.ts';
import { otdrBlock } from './otdr-block.ts';
import { clarponBlock, ontDetectionBlock } from './pon-blocks.ts';
import { rvlnBlock } from './rvln-block.ts';
import { apBlock, cdBlock, pmdBlock } from './spectral-blocks.ts';
import { tier1Block } from './tier1-block.ts';
import { tier1MpoBlock, tier1MpoReferenceBlock } from './tier1-mpo-blocks.ts';

type BlockOf<Test> = (document: CDM<Test>, units: CsvUnits) => string;
const blocks: { readonly [Type in TestType]: BlockOf<Extract<CdmTest, { type: Type }>> } = {
  OTDR: otdrBlock,
  ravlin: rvlnBlock,
  opticalloss: opticalLossBlock,
  powermeter: opticalPowerBlock,
  tier1: tier1Block,
  opticalpowermpo: opticalPowerMpoBlock,
  tier1mpo: tier1MpoBlock,
  tier1mporeference: tier1MpoReferenceBlock,
  fiberInspection: fiberInspectionBlock,
  ontdetection: ontDetectionBlock,
  clarpon: clarponBlock,
  ap: apBlock,
  cd: cdBlock,
  pmd: pmdBlock,
};
/** For these types, the header leaves out the instruments, since the block below it lists them. */
const withoutAssetInfo: readonly TestType[] = ['tier1mpo', 'tier1mporeference'];

/** Returns all that was measured in a result as CSV. Pass a copy of the document, since it is changed. */
export function detailedCsv(document: CDM, projectName: string, settings: ProjectSettings): string {
  applyWavelengthDisplaySettingsToCdm(document, settings);
  const { type } = document.tests[0];
  const units = { distance: normalizeDistanceUnits(settings.distanceUnits), level: settings.levelUnits };
  const header = createHeader(projectName, settings.profile, document, !withoutAssetInfo.includes(type));
  return header + (blocks[type] as BlockOf<CdmTest>)(document, units);
}
