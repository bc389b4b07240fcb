/*
 * Builds two OTDR results for one hollow-core link, the second measured from the far end and
 * stamped six hours later. For each end, `otdrDocument` calls back into `record`, which draws the
 * trace as seen from there, derives the events that go with it and hands both over as a
 * `Recording`. The document code then packs these as it does for ordinary fibre.
 */
import type { CDM, OtdrTest } from '#cdm';
import type { LinkEvent } from './fiber-link.ts';
import { fromOtherEnd, groupIndex, hollowCoreLink, type HollowCoreLink, truthOf } from './hollow-core-link.ts';
import { drawHollowCoreTrace } from './hollow-core-trace.ts';
import type { OtdrDirection } from './link-views.ts';
import { otdrDocument, type OtdrOptions, type Recording } from './otdr-document.ts';
import { otdrEvents } from './otdr-events.ts';

/**
 * The inherited `link`, `launchKm` and `pulseNs` do not reach the results, because `record`
 * supplies its own.
 */
export interface PairOptions extends Partial<OtdrOptions> {
  /** When absent, the seed chooses a random link. */
  readonly hollowCore?: HollowCoreLink;
  /** Whether the user has entered the length of the launch cable. If not, distances count from the instrument. */
  readonly knowsLaunchCable?: boolean;
}

/** Returns the results of a hollow-core link measured from both ends, first that of end A. */
export function hollowCorePair(seed: number, options: PairOptions = {}): [CDM<OtdrTest>, CDM<OtdrTest>] {
  const { samples = 16_000, testTime = '2026-12-18T09:12:05', knowsLaunchCable = true } = options;
  const linkAt = (wavelengthNm: number) => options.hollowCore ?? hollowCoreLink(seed, wavelengthNm);
  const measure = (direction: OtdrDirection, time: string) => {
    // Both ends ask for the link with the same seed but draw their noise with different ones: seed
    // 3 gives 6 from A and 7 from B.
    const record = (wavelengthNm: number) => {
      const link = linkAt(wavelengthNm);
      if (direction === 'A->B') return recordHollowCore(link, samples, 2 * seed, knowsLaunchCable);
      return recordHollowCore(fromOtherEnd(link), samples, 2 * seed + 1, knowsLaunchCable);
    };
    // Options may replace the two values before the spread. Those after it must stay last, or a
    // caller's `directions` or `testTime` would override what sets the two ends apart.
    const document = otdrDocument({
      wavelengthsNm: [1550],
      slopeLimitDbKm: 0.6,
      ...options,
      directions: [direction],
      testTime: time,
      record,
    });
    for (const test of document.tests)
      test.description = test.description?.replace(/(\d+)\.sor$/, `${direction === 'A->B' ? 'A-B' : 'B-A'}_$1.sor`);
    return document;
  };
  const sixHoursLater = testTime.replace(/(?<=T)\d\d/, (hours) => String((Number(hours) + 6) % 24).padStart(2, '0'));
  return [measure('A->B', testTime), measure('B->A', sixHoursLater)];
}

function recordHollowCore(link: HollowCoreLink, samples: number, seed: number, knowsLaunchCable: boolean): Recording {
  const { levels, deltaT, noiseFloorDb } = drawHollowCoreTrace(link, samples, seed);
  // Halved because the sample times cover the way there and back.
  const kmPerSecond = 299792.458 / 2 / groupIndex.hollow;
  const stepKm = deltaT * kmPerSecond;
  const pulseKm = link.pulseNs * 1e-9 * kmPerSecond;
  const { launchM, joints } = truthOf(link);
  const launchKm = knowsLaunchCable ? launchM / 1000 : 0;
  // The drawn fibre fills three quarters of the range, so 12,000 of 16,000 samples, less the
  // launch cable, give the length of the link.
  const behindKm = (levels.length * stepKm * 3) / 4 - launchM / 1000;

  const [adapter, ...inside] = joints.map(({ kind, lossDb, reflectanceDb, atM }, index): LinkEvent => {
    const scatterStepDb = index === 0 ? 7 : -7; // solid fibre scatters more light than the hollow core
    return {
      km: atM / 1000 + launchM / 1000 - launchKm,
      lossDb: kind === 'adapter' ? lossDb + scatterStepDb : lossDb,
      reflectanceDb,
    };
  });
  // A known launch cable puts zero at its end, where `otdrEvents` adds the adapter from
  // `launchEnd`. Otherwise zero is at the instrument, so the adapter has to be listed among the
  // events and the length includes the cable.
  const events = otdrEvents(
    {
      lengthKm: behindKm + launchM / 1000 - launchKm,
      attenuationDbKm: link.stretches.find(({ hollow }) => hollow)!.attenuationDbKm,
      events: knowsLaunchCable ? inside : [adapter!, ...inside],
    },
    { launchKm, launchEnd: adapter, pulseKm, stepKm, samples, spliceLossLimitDb: 0.3 },
  );
  return {
    acquisition: {
      pulseNs: link.pulseNs,
      groupIndex: groupIndex.hollow,
      backscatterDb: -80,
      noiseFloorDb,
      startKm: 0,
      stepKm,
      samples,
      seed,
    },
    levels,
    events,
    launchKm,
    fiberKm: behindKm,
  };
}
