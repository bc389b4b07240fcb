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
  const settings = { ...defaults, ...options };
  const fiber = behindLaunchFiber(settings.link, settings.launchKm);
  const stepKm = (fiber.lengthKm * 1.3 + 0.1) / settings.samples;
  const acquisition: Acquisition = {
    pulseNs: settings.pulseNs,
    groupIndex,
    backscatterDb: -80,
    noiseFloorDb: -30 - 2.5 * Math.log10(settings.pulseNs / 100),
    startKm: -0.05,
    stepKm,
    samples: settings.samples,
    seed: settings.seed,
  };
  const blocks = {
    GenParams: generalParams(settings),
    SupParams: texts('Demo Instruments', 'DM-4', settings.serialNumber, 'DM-4-SM', 'M-2210', '3.2.1', ''),
    FxdParams: fixedParams(settings, acquisition),
    KeyEvents: keyEvents({ ...settings, link: fiber }, acquisition),
    DataPts: dataPoints(drawTrace(fiber, acquisition)),
    ...settings.blocks,
  };
  return sorRecord(settings.version, Object.entries(blocks));
}

/** Returns a file with several records, such as one fibre at several wavelengths. */
export function msorFile(...records: readonly Partial<SorOptions>[]): Uint8Array {
  return new Uint8Array(Buffer.concat(records.map(sorFile)));
}
