import type { CDM } from '#cdm';
import { readContainer } from './container.ts';
import { convertToKilometres } from './distance-units.ts';
import { otdrNodes } from './otdr-nodes.ts';
import { refused, type ParseResult } from './parse-result.ts';

/** Used when a result has no limits: those of ITU-T G.652 for the fibre, and common ones for events. */
const defaultThresholds = {
  spliceLossdB: 0.3,
  connectorLossdB: 0.75,
  reflectancedB: -35,
  spliceReflectancedB: -50,
  slopeThresholds: [
    { wavelengthNm: 1310, slopedBkm: 0.4 },
    { wavelengthNm: 1550, slopedBkm: 0.3 },
    { wavelengthNm: 1625, slopedBkm: 0.4 },
  ],
};

/** Reads a combined result. The import normalises it afterwards. */
export function rvlnToCdm(bytes: Uint8Array): ParseResult {
  const result = readContainer(bytes, 'ravlin');
  if (result.status === 'Error') return result;
  try {
    completeCombinedTest(result.cdm);
  } catch {
    return refused('The result in the file is damaged.'); // a field has a type that isn't expected
  }
  return result;
}

function completeCombinedTest(cdm: CDM) {
  cdm.tests[0].schemaVersion = '2.1.0';
  for (const node of otdrNodes(cdm)) {
    convertToKilometres(node);
    const settings = node.configuration?.otdrSettings;
    if (settings) settings.alarmThresholds = { ...structuredClone(defaultThresholds), ...settings.alarmThresholds };
  }
}
