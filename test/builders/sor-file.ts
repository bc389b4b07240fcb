import { drawTrace, type Acquisition, type FiberLink } from './fiber-link.ts';
import { behindLaunchFiber } from './link-views.ts';
import { dataPoints, groupIndex, fixedParams, generalParams, keyEvents, type SorOptions, texts } from './sor-blocks.ts';
import { sorRecord } from './sor-record.ts';

/** A link of 12 km with two splices, a patch panel and a bend. */
export const sampleLink: FiberLink = {
  lengthKm: 12.4,
  attenuationDbKm: 0.33,
  events: [
    { km: 2.1, lossDb: 0.06 },
    { km: 5.35, lossDb: 0.32, reflectanceDb: -52.3, comment: 'Panel 2' },
    { km: 8.02, lossDb: 0.11 },
    { km: 10.6, lossDb: 0.48, comment: 'Bend' },
  ],
};

const defaults: SorOptions = {
  version: 2,
  link: sampleLink,
  launchKm: 0,
  frontPanelKm: 0,
  wavelengthNm: 1310,
  pulseNs: 100,
  samples: 8000,
  testTime: '2026-03-14T09:26:53',
  cableId: 'C-204',
  fiberId: '7',
  locationA: 'Harbour',
  locationB: 'Mill Lane',
  operator: 'A. Keller',
  comment: '',
  serialNumber: 'DM-10482',
  reverse: false,
  seed: 1,
  blocks: {},
};

/** Returns a standard OTDR file as an instrument would write it. */
export function sorFile(options: Partial<SorOptions> = {}): Uint8Array {
  const all = { ...defaults, ...options };
  const fiber = behindLaunchFiber(all.link, all.launchKm);
  const stepKm = (fiber.lengthKm * 1.3 + 0.1) / all.samples;
  const acquisition: Acquisition = {
    pulseNs: all.pulseNs,
    groupIndex,
    backscatterDb: -80,
    noiseFloorDb: -30 - 2.5 * Math.log10(all.pulseNs / 100),
    startKm: -0.05,
    stepKm,
    samples: all.samples,
    seed: all.seed,
  };
  const blocks = {
    GenParams: generalParams(all),
    SupParams: texts('Demo Instruments', 'DM-4', all.serialNumber, 'DM-4-SM', 'M-2210', '3.2.1', ''),
    FxdParams: fixedParams(all, acquisition),
    KeyEvents: keyEvents({ ...all, link: fiber }, acquisition),
    DataPts: dataPoints(drawTrace(fiber, acquisition)),
    ...all.blocks,
  };
  return sorRecord(all.version, Object.entries(blocks));
}

/** Returns a file with several records, such as one fibre at several wavelengths. */
export function msorFile(...records: readonly Partial<SorOptions>[]): Uint8Array {
  return new Uint8Array(Buffer.concat(records.map(sorFile)));
}
