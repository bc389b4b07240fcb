import { randomNumbers } from './fiber-link.ts';

/** A piece of fibre between two joints. */
export interface Stretch {
  readonly hollow: boolean;
  readonly lengthM: number;
  readonly attenuationDbKm: number;
  /** How far the backscatter of this piece lies above that of solid fibre on a trace. */
  readonly scatterDb: number;
  /** Additional backscatter at both ends, from air that came in when the joints were made. It fades over `fadesM`. */
  readonly gas?: { readonly startDb: number; readonly endDb: number; readonly fadesM: number };
}

export interface Joint {
  readonly kind: 'connector' | 'adapter' | 'splice';
  readonly lossDb: number;
  readonly reflectanceDb?: number;
}

/** A hollow core between two adapters, with the solid cables that lead to it. Joint i lies before stretch i + 1. */
export interface HollowCoreLink {
  readonly stretches: readonly Stretch[];
  readonly joints: readonly Joint[];
  readonly endReflectanceDb: number;
  readonly pulseNs: number;
  /** Properties that differ from instrument to instrument. */
  readonly receiver: {
    /** After strong light, a share of it remains in the receiver. It fades to a third within `seconds`. */
    readonly tails: readonly { readonly share: number; readonly seconds: number }[];
    /** How far the noise lies below the level at the far end of the hollow core. */
    readonly marginDb: number;
  };
}

const pulsesNs = [30, 50, 100, 200, 300, 500, 1000, 2000, 3000, 5000];
const metresPerNs = 0.299792458 / 2;
export const groupIndex = { solid: 1.468, hollow: 1.0003 };

/** Returns functions that create random parts of a link. */
function randomParts(seed: number, attenuationDbKm: number) {
  const next = randomNumbers(seed);
  const between = (low: number, high: number) => low + (high - low) * next();
  const chance = (share: number) => next() < share;
  const joint = (kind: Joint['kind'], lossDb: number, reflectanceDb?: number): Joint => ({
    kind,
    lossDb,
    reflectanceDb,
  });
  return {
    between,
    chance,
    integerBelow: (limit: number) => Math.floor(next() * limit),
    solid: (lengthM: number): Stretch => ({ hollow: false, lengthM, attenuationDbKm, scatterDb: 0 }),
    adapter: () => joint('adapter', between(0.3, 1.3), chance(0.8) ? between(-62, -42) : undefined),
    connector: () => joint('connector', between(0.1, 0.5), between(-60, -45)),
    splice: () => joint('splice', between(0.04, 0.6), chance(0.25) ? between(-68, -55) : undefined),
    gas: () => ({ startDb: between(-0.8, 0.8), endDb: between(-0.8, 0.8), fadesM: between(200, 1500) }),
  };
}

/** Returns a realistic random link. The same seed always gives the same link. */
export function hollowCoreLink(seed: number, wavelengthNm = 1550): HollowCoreLink {
  const solidDbKm = wavelengthNm < 1400 ? 0.33 : 0.19;
  const { between, chance, integerBelow, solid, adapter, connector, splice, gas } = randomParts(
    seed * 7919 + 17,
    solidDbKm,
  );
  const hollowM = between(500, 30_000);
  const usualNs = (hollowM / 10) * between(0.6, 1.7);
  const pulseNs = pulsesNs.findLast((ns) => ns <= usualNs) ?? pulsesNs[0]!;
  const shortestM = (4 * pulseNs * metresPerNs) / groupIndex.solid;
  const cable = () => solid(Math.max(between(150, 1000), shortestM));

  const stretches = [cable()];
  const joints: Joint[] = [];
  const add = (joint: Joint, stretch: Stretch) => {
    joints.push(joint);
    stretches.push(stretch);
  };

  const maxSections = Math.min(6, Math.floor(hollowM / 300)); // nobody splices shorter pieces
  const shares = Array.from({ length: 1 + integerBelow(maxSections) }, () => between(0.5, 1.5));
  const sumOfShares = shares.reduce((sum, share) => sum + share);
  const scatterDb = between(-9, -6.3);
  const attenuationDbKm = between(0.08, 0.5);
  const hasGas = chance(0.4);
  const jumperAfter = chance(0.1) ? integerBelow(shares.length - 1) : -1;
  if (chance(0.4)) add(connector(), solid(between(2, 30)));
  shares.forEach((share, index) => {
    const section: Stretch = {
      hollow: true,
      gas: hasGas ? gas() : undefined,
      lengthM: (hollowM * share) / sumOfShares,
      attenuationDbKm,
      scatterDb: scatterDb + between(-0.4, 0.4),
    };
    const spliced = splice();
    add(index === 0 || index - 1 === jumperAfter ? adapter() : spliced, section);
    if (index === jumperAfter && index < shares.length - 1) add(adapter(), solid(between(20, 200)));
  });
  const hasConnectorBehind = chance(0.4);
  add(adapter(), hasConnectorBehind ? solid(between(2, 30)) : cable());
  if (hasConnectorBehind) add(connector(), cable());

  return {
    stretches,
    joints,
    endReflectanceDb: chance(0.5) ? -14.7 : between(-60, -45),
    pulseNs,
    receiver: {
      tails: [
        { share: between(0.0015, 0.006), seconds: between(150e-9, 500e-9) },
        { share: between(0.0001, 0.0006), seconds: between(1.5e-6, 4e-6) },
      ],
      marginDb: between(4, 12),
    },
  };
}

/** Returns the link as seen from its other end. */
export const fromOtherEnd = (link: HollowCoreLink): HollowCoreLink => ({
  ...link,
  stretches: link.stretches.toReversed().map(({ gas, ...stretch }) => ({
    ...stretch,
    gas: gas && { ...gas, startDb: gas.endDb, endDb: gas.startDb },
  })),
  joints: link.joints.toReversed(),
});

/** Returns what a perfect instrument would measure. Distances count from the start of the hollow core. */
export function truthOf({ stretches, joints }: HollowCoreLink) {
  // traces count all distances with the index of the hollow core, so solid fibre looks longer
  const traceM = ({ hollow, lengthM }: Stretch) =>
    hollow ? lengthM : (lengthM * groupIndex.solid) / groupIndex.hollow;
  const first = joints.findIndex(({ kind }) => kind === 'adapter');
  const last = joints.findLastIndex(({ kind }) => kind === 'adapter');
  let atM = 0;
  let linkLossDb = 0;
  const inside = joints.slice(first, last + 1).map((joint, index) => {
    const stretch = index ? stretches[first + index]! : undefined;
    if (stretch) {
      atM += traceM(stretch);
      linkLossDb += (stretch.attenuationDbKm * stretch.lengthM) / 1000;
    }
    // instruments see an adapter and a connector a few metres away from it as one event
    let beside: readonly Joint[] = [];
    if (index === 0) beside = joints.slice(0, first);
    else if (index === last - first) beside = joints.slice(last + 1);
    const lossDb = beside.reduce((sum, other) => sum + other.lossDb, joint.lossDb);
    linkLossDb += lossDb;
    return { ...joint, lossDb, atM };
  });
  const launchM = stretches.slice(0, first + 1).reduce((sum, stretch) => sum + traceM(stretch), 0);
  return { launchM, lengthM: atM, linkLossDb, joints: inside };
}
