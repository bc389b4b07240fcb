/*
 * Builds OTDR documents from a described link, with one test per wavelength and direction. For
 * each test a `Recording` is made, either by the caller's `record` or by simulating the link, and
 * is then written out as settings, packed samples and measured results. The trace and the events
 * of a recording must share the same step, pulse and launch length, since the events point into
 * the trace by sample index.
 */
import type { CDM, CdmEvent, Fiber, OtdrTest } from '#cdm';
import { packSampleCodes } from '../../tracelet/sample-codes.ts';
import { type Acquisition, drawTrace, type FiberLink, pulseKm } from './fiber-link.ts';
import { behindLaunchFiber, linkAt, type OtdrDirection } from './link-views.ts';
import { otdrEvents } from './otdr-events.ts';

export interface OtdrOptions {
  readonly link: FiberLink;
  /** One test for each wavelength in each direction. */
  readonly wavelengthsNm: readonly number[];
  /**
   * Within each wavelength the tests follow this order, on which `lossProfileDocument` relies to
   * pair them.
   */
  readonly directions: readonly OtdrDirection[];
  /** Length of the fibre between the instrument and the link. The trace includes it; distances count from its end. */
  readonly launchKm: number;
  readonly pulseNs: number;
  /**
   * The range follows from the length of the fibre, so more samples make the steps finer and not
   * the trace longer.
   */
  readonly samples: number;
  readonly fiber: Fiber;
  readonly testTime: string;
  readonly serialNumber: string;
  readonly technician: string;
  /**
   * Applies to events without a reflection; the others are judged against a fixed 0.5 dB.
   */
  readonly spliceLossLimitDb: number;
  readonly slopeLimitDbKm: number;
  /**
   * Changes the noise of simulated traces; a caller's `record` does not receive it.
   */
  readonly seed: number;
  /** Returns what the instrument records. Use it in place of `link` for other kinds of fibre. */
  readonly record?: (wavelengthNm: number, direction: OtdrDirection) => Recording;
}

/** What an instrument has recorded at one wavelength in one direction. */
export interface Recording {
  /**
   * Its `stepKm` and `groupIndex` together set the time between samples, so they must belong to
   * the same fibre.
   */
  readonly acquisition: Acquisition;
  /** Levels in dB, as `drawTrace` returns them. */
  readonly levels: Float64Array;
  readonly events: readonly CdmEvent[];
  readonly launchKm: number;
  /**
   * Length of the link without the launch cable, stored in metres as `fiberLengthM`.
   */
  readonly fiberKm: number;
}

/** Twelve kilometres with two splices, a patch panel and a bend that fails at long wavelengths. */
export const demoLink: FiberLink = {
  lengthKm: 12.4,
  attenuationDbKm: 0.33,
  events: [
    { km: 2.1, lossDb: 0.06 },
    { km: 5.35, lossDb: 0.32, reflectanceDb: -52.3 },
    { km: 8.02, lossDb: 0.11 },
    { km: 10.6, lossDb: 0.24 },
  ],
};

/**
 * An option passed explicitly as undefined still replaces its default, because the two objects are
 * merged by spreading.
 */
const defaults: OtdrOptions = {
  link: demoLink,
  wavelengthsNm: [1310, 1550],
  directions: ['A->B'],
  launchKm: 0,
  pulseNs: 100,
  samples: 4000,
  fiber: { locationA: 'Kirkbrae', locationB: 'Millbank', cableId: 'EG-0412', fiberId: 'F12', number: 12 },
  testTime: '2026-12-17T14:52:01',
  serialNumber: 'DM-10482',
  technician: 'T-2207',
  spliceLossLimitDb: 0.3,
  slopeLimitDbKm: 0.4,
  seed: 1,
};

/** Returns an OTDR result in the form that is stored. `rehydrateCdmFor1_8` adds its traces and event tables. */
export function otdrDocument(options: Partial<OtdrOptions> = {}): CDM<OtdrTest> {
  const settings = { ...defaults, ...options };
  const [first, ...others] = settings.wavelengthsNm.flatMap((wavelengthNm) =>
    settings.directions.map((direction) => otdrTest(settings, wavelengthNm, direction)),
  );
  // An empty list of wavelengths or directions yields no test, but a document must hold at least
  // one.
  if (!first) throw new Error('An OTDR document needs a wavelength and a direction');
  return {
    cdmVersion: '2.2',
    assetInfo: {
      assetType: 'OTDR',
      manufacturer: 'Demo Instruments',
      model: 'DM-4',
      uniqueId: settings.serialNumber,
      serialNo: settings.serialNumber,
      swVersion: '3.2.1',
      calibrationDate: '2026-02-11',
    },
    workflow: { workOrderId: 'WO-5531', techInfo: { techId: settings.technician } },
    tests: [first, ...others],
  };
}

/**
 * The range is a quarter longer than the fibre, so that noise shows behind its end. The demo link
 * without a launch cable gives steps of 12.4 * 1.25 / 4000 km, or 3.875 m, and ends at sample
 * 3200.
 */
function recordFiber(settings: OtdrOptions, wavelengthNm: number, direction: OtdrDirection): Recording {
  const { launchKm, samples } = settings;
  // Applied before the launch fibre is added, so that this fibre stays next to the instrument in
  // both directions. At 1550 nm the demo bend grows from 0.24 to 0.34 dB and fails the 0.3 dB
  // limit; from end B it counts 0.289 dB and passes.
  const link = linkAt(settings.link, wavelengthNm, direction);
  const acquisition: Acquisition = {
    pulseNs: settings.pulseNs,
    groupIndex: 1.468,
    backscatterDb: -80,
    noiseFloorDb: -32,
    startKm: 0,
    stepKm: ((launchKm + link.lengthKm) * 1.25) / samples,
    samples,
    seed: settings.seed + wavelengthNm + (direction === 'A->B' ? 0 : 1),
  };
  const { spliceLossLimitDb } = settings;
  const { stepKm } = acquisition;
  // The trace needs the launch fibre as part of the link, whereas `otdrEvents` takes the bare link
  // and adds the launch length itself. Passing it the extended link would count that length twice.
  return {
    acquisition,
    levels: drawTrace(behindLaunchFiber(link, launchKm), acquisition),
    events: otdrEvents(link, { launchKm, pulseKm: pulseKm(acquisition), stepKm, samples, spliceLossLimitDb }),
    launchKm,
    fiberKm: link.lengthKm,
  };
}

function otdrTest(settings: OtdrOptions, wavelengthNm: number, direction: OtdrDirection): OtdrTest {
  const recording = settings.record?.(wavelengthNm, direction) ?? recordFiber(settings, wavelengthNm, direction);
  const { acquisition, levels, events, launchKm, fiberKm } = recording;
  const { pulseNs, groupIndex, stepKm, noiseFloorDb } = acquisition;
  // Light travels each step twice, so 3.875 m at an index of 1.468 takes about 38 ns.
  const stepSeconds = (2 * stepKm * 1000 * groupIndex) / 299792458;
  // The last event is the end of the fibre, whose running total is the loss of the whole link.
  const linkLossdB = events.at(-1)?.cumulativeLossdB ?? undefined;

  // Samples are stored as 16-bit codes in thousandths of a dB. A level of 10 dB becomes 22767,
  // which the scale and offset turn back into -10 dB. Levels from 0 to 65.535 fill the range
  // exactly, and anything outside would wrap round.
  return {
    type: 'OTDR',
    label: 'OTDR',
    schemaVersion: '1.8.0',
    description: `${settings.fiber.cableId}_${settings.fiber.fiberId}_${wavelengthNm}.sor`,
    testLocations: [{ label: `${settings.fiber.cableId} ${settings.fiber.fiberId}` }],
    configuration: {
      otdrSettings: {
        fiber: { ...settings.fiber, testDirection: direction === 'A->B' ? 'A>B' : 'B>A' },
        setup: [
          {
            wavelengthNm,
            pulse: `${pulseNs}ns`,
            range: `${Math.ceil(stepKm * levels.length)}km`,
            resolution: `${(stepKm * 1000).toFixed(3)}m`,
            averagingTimeSec: 15,
            scatterCoef: acquisition.backscatterDb,
            refrIndex: groupIndex,
          },
        ],
        launchCable: { startDistance: launchKm * 1000, endDistance: 0 },
        alarmThresholds: {
          spliceLossdB: settings.spliceLossLimitDb,
          connectorLossdB: 0.5,
          reflectancedB: -40,
          slopeThresholds: [{ wavelengthNm, slopedBkm: settings.slopeLimitDbKm }],
        },
      },
    },
    results: {
      status: events.some(({ eventTestStatus }) => eventTestStatus === 'fail') ? 'fail' : 'pass',
      testTime: settings.testTime,
      data: {
        otdrResults: {
          distanceUnits: 'km',
          rawResults: [
            {
              wavelengthNm,
              traceYValuesdB: packSampleCodes(Int16Array.from(levels, (levelDb) => 32767 - levelDb * 1000)),
              traceScaledB: 0.001,
              traceOffsetdB: -32.767,
              timeSpacingUnitS: stepSeconds,
              timeSpacingOffsetS: 0,
            },
          ],
          measuredResults: [
            {
              wavelengthNm,
              direction,
              fiberLengthM: fiberKm * 1000,
              linkLossdB,
              linkOrldB: 34.2,
              noiseFloor98_dB: noiseFloorDb,
              timeSpacingUnit: stepSeconds,
              numberOfEvents: events.length,
              events: [...events],
              lzViewData: { totalLossdB: linkLossdB, orldB: 34.2 },
            },
          ],
        },
      },
    },
  };
}
