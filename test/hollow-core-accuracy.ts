import { rehydrateCdmFor1_8 } from '#cdm';
import { type EventReading, readEvents } from '#readings/events/read-events';
import { measurementsOf } from '#readings/measurements';
import { mergeHollowCore } from '../main/hollow-core/merge-hollow-core.ts';
import { hollowCoreLink, truthOf } from './builders/hollow-core-link.ts';
import { hollowCorePair } from './builders/hollow-core-pair.ts';

/** Length of hollow core that a pulse of 1 ns covers on a trace. */
const metresPerNs = 0.299792458 / 2 / 1.0003;

/** Merges random hollow-core links, and compares their loss profiles with the true values of the links. */
export function measureAccuracy(links: number) {
  const errors = { lengthPulses: [], adapterDb: [], linkDb: [], spliceDb: [], splicePulses: [] } as Record<
    'lengthPulses' | 'adapterDb' | 'linkDb' | 'spliceDb' | 'splicePulses',
    number[]
  >;
  const splices = { large: { found: 0, all: 0 }, small: { found: 0, all: 0 } };
  const sizeOf = (lossDb: number) => {
    if (lossDb > 0.2) return splices.large;
    return lossDb > 0.1 ? splices.small : undefined;
  };
  let mergedLinks = 0;
  let linksWithFalseSplice = 0;

  for (let seed = 0; seed < links; seed++) {
    const link = hollowCoreLink(seed);
    const truth = truthOf(link);
    const pulseM = link.pulseNs * metresPerNs;
    const result = mergeHollowCore(...hollowCorePair(seed), '2026-12-18T09:12:06');
    const [profile] = 'problem' in result ? [] : measurementsOf(rehydrateCdmFor1_8(result));
    if (!profile) continue;
    mergedLinks++;
    const events = readEvents(profile);
    const [first, last] = events.filter(({ isHcfBoundary }) => isHcfBoundary) as [EventReading, EventReading];
    const adapters = [truth.joints[0]!, truth.joints.at(-1)!];
    errors.lengthPulses.push(((profile.lengthKm ?? 0) * 1000 - truth.lengthM) / pulseM);
    errors.linkDb.push((profile.linkLossDb ?? 99) - truth.linkLossDb);
    errors.adapterDb.push(...[first, last].map(({ lossDb = 99 }, end) => lossDb - adapters[end]!.lossDb));

    let inside = events.slice(events.indexOf(first) + 1, events.indexOf(last));
    for (const joint of truth.joints.slice(1, -1)) {
      const pulsesAway = (event: EventReading) => Math.abs(event.km * 1000 - joint.atM) / pulseM;
      const [found] = inside
        .filter((event) => pulsesAway(event) < 1.5)
        .sort((one, other) => pulsesAway(one) - pulsesAway(other));
      inside = inside.filter((event) => event !== found);
      if (joint.kind !== 'splice') continue;
      const size = sizeOf(joint.lossDb);
      if (size) size.all++;
      if (!found) continue;
      if (size) size.found++;
      errors.spliceDb.push((found.lossDb ?? 99) - joint.lossDb);
      errors.splicePulses.push(pulsesAway(found));
    }
    if (inside.some(({ lossDb = 0 }) => Math.abs(lossDb) > 0.1)) linksWithFalseSplice++;
  }
  const atLeast = (what: string, { found, all }: { found: number; all: number }, wanted: number) => ({
    what,
    measured: found / all,
    wanted,
    isMet: found / all >= wanted,
  });
  const atMost = (what: string, measured: number, wanted: number) => ({
    what,
    measured,
    wanted,
    isMet: measured <= wanted,
  });
  const errorOf = (share: number, values: number[]) =>
    values.map(Math.abs).sort((one, other) => one - other)[Math.floor(share * values.length)]!;
  return [
    atLeast('profiles made', { found: mergedLinks, all: links }, 1),
    atMost('length of the hollow core, pulses (95 %)', errorOf(0.95, errors.lengthPulses), 0.5),
    atMost('loss of an adapter, dB (90 %)', errorOf(0.9, errors.adapterDb), 0.1),
    atMost('loss of the link, dB (90 %)', errorOf(0.9, errors.linkDb), 0.06),
    atLeast('splices above 0.2 dB found', splices.large, 0.96),
    atLeast('splices of 0.1 to 0.2 dB found', splices.small, 0.83),
    atMost('links with a splice that does not exist', linksWithFalseSplice / links, 0.01),
    atMost('loss of a splice, dB (90 %)', errorOf(0.9, errors.spliceDb), 0.05),
    atMost('position of a splice, pulses (90 %)', errorOf(0.9, errors.splicePulses), 1.1),
  ];
}
