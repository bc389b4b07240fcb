import { type CDM, inferDirectionFromName, normalizeDir, type OtdrTest } from '#cdm';
import { makeLossProfile } from './loss-profile.ts';
import { type OneWay, readOneWays } from './one-way.ts';
import { profileTest } from './profile-test.ts';
import { referenceTests } from './reference-tests.ts';

export type MergeProblem = 'noCommonWavelength' | 'otherPulse' | 'otherResolution' | 'noHollowCore';
export interface MergeFailure {
  problem: MergeProblem;
  wavelengthNm?: number;
}

/**
 * One document of both ends of a hollow-core link: for each wavelength its loss profile, then the traces from A to B and
 * back. The results come in any order; the first of them lends its instrument.
 */
export function mergeHollowCore(one: CDM, other: CDM, testTime: string): CDM | MergeFailure {
  const [first, second] = [readOneWays(one), readOneWays(other)];
  const pairs = first.flatMap((trace, place) => {
    const { wavelengthNm } = trace.measured;
    const isFirst = first.findIndex(({ measured }) => measured.wavelengthNm === wavelengthNm) === place;
    const partner = second.find(({ measured }) => measured.wavelengthNm === wavelengthNm);
    return isFirst && partner ? [inOrder(trace, partner)] : [];
  });
  if (!pairs.length) return { problem: 'noCommonWavelength' };

  const merged = pairs.map(([a, b]) => mergePair(a, b, testTime));
  const [test, ...others] = merged.flatMap((tests) => (typeof tests === 'string' ? [] : tests));
  if (test) {
    const { cdmVersion, assetInfo, workflow } = one;
    return { cdmVersion, assetInfo, workflow, tests: [test, ...others] };
  }
  const [problem] = merged.filter((each) => typeof each === 'string');
  return { problem: problem!, wavelengthNm: pairs[0]![0].measured.wavelengthNm };
}

/** A wavelength that can't be merged doesn't keep the others from it. */
function mergePair(a: OneWay, b: OneWay, testTime: string): MergeProblem | OtdrTest[] {
  if (a.pulseNs !== b.pulseNs) return 'otherPulse';
  if (Math.abs(a.deltaT / b.deltaT - 1) > 1e-4) return 'otherResolution';
  const profile = makeLossProfile(a, b);
  if (!profile) return 'noHollowCore';
  const name = (a.test.description ?? '').replace(/\.\w+$/, '');
  const description = `LP_${name}_${testTime.replace(/\D/g, '')}`;
  return [profileTest(a, profile, description, testTime), ...referenceTests(a, b, profile)];
}

/** The one from A to B comes first: by what the results say, else by their names. */
function inOrder(one: OneWay, other: OneWay): [a: OneWay, b: OneWay] {
  const [first, second] = [directionOf(one), directionOf(other)];
  const isInOrder =
    first === second
      ? determineDirectionFromFilenames(one.test.description, other.test.description)
      : first === 'A->B' || second === 'B->A';
  return isInOrder ? [one, other] : [other, one];
}

function directionOf({ test, measured }: OneWay) {
  const direction = normalizeDir(test.configuration?.otdrSettings?.fiber?.testDirection ?? measured.direction);
  return direction === 'BiDi' ? '' : direction;
}

/** Whether the first of two names belongs to the measurement from A to B; "OE" marks the end where light enters. */
export function determineDirectionFromFilenames(first = '', second = ''): boolean {
  const [one, other] = [inferDirectionFromName(first), inferDirectionFromName(second)];
  if (one === 'A->B' || other === 'B->A') return true;
  if (one === 'B->A' || other === 'A->B') return false;
  return first.includes('OE');
}
