import type { CDM, Tier1MpoChannel, Tier1MpoReferenceTest, Tier1MpoTest, Tier1MpoWavelength } from '#cdm';
import { columnsOf } from '../columns.ts';
import { toKilometres } from '../length-in-metres.ts';
import { rowsOf } from './rows-of.ts';

const { text, number, status } = columnsOf<Tier1MpoChannel>();
export const tier1MpoColumns = [
  text('fiberNumberLocal', 'Local'),
  text('fiberNumberRemote', 'Remote'),
  number('loss', 'Loss (dB)', 2),
  number('lossMarginUpper', 'Loss Margin Upper (dB)', 2),
  status('lossTestStatus', 'Loss Test Status'),
  number('powerReference', 'Power Reference (dBm)', 2),
];

/** A test of a multi-fibre link, or its reference. A link of 24 fibres is stored as two tests of 12. */
export function tier1MpoView({ tests }: CDM<Tier1MpoTest | Tier1MpoReferenceTest>) {
  const [{ type, configuration, results }] = tests;
  const data = results.data ?? {};
  const limits = rowsOf(configuration?.lossLimits);
  return {
    isReference: type === 'tier1mporeference',
    lengthKm: toKilometres(data.length, configuration?.lengthUnit),
    lengthStatus: data.lengthTestStatus?.toUpperCase(),
    expectedPolarity: configuration?.expectedPolarity?.toUpperCase(),
    polarity: data.polarity?.toUpperCase(),
    polarityStatus: data.polarityTestStatus?.toUpperCase(),
    verificationPolarity: data.verificationPolarity?.polarity?.toUpperCase(),
    verificationStatus: data.verificationPolarity?.status?.toUpperCase(),
    tabs: wavelengthsOf(tests).map(({ wavelength, channels }, place) => ({
      wavelength: String(wavelength ?? '--'),
      /** Limits stand in the order of the wavelengths. */
      limitDb: limits[place]?.upperLimit,
      powerReferenceTime: rowsOf(channels)[0]?.powerReferenceTime,
      rows: rowsOf(channels),
    })),
  };
}

/** The whole link as one test, for who asks the first one alone. */
export function withBothHalves(cdm: CDM): CDM {
  const [first, ...others] = cdm.tests ?? [];
  if (first?.type !== 'tier1mpo' || others.length !== 1) return cdm;
  const optical = [...wavelengthsOf(cdm.tests as CDM<Tier1MpoTest>['tests'])];
  const results = { ...first.results, data: { ...first.results.data, optical } };
  return { ...cdm, tests: [{ ...first, results }, ...others] };
}

/** Those of the first test, with the fibres of the second half behind them. A half without any leaves none. */
function wavelengthsOf(tests: readonly (Tier1MpoTest | Tier1MpoReferenceTest)[]): readonly Tier1MpoWavelength[] {
  const [first = [], second] = tests.map(({ results }) => rowsOf(results.data?.optical));
  if (tests.length !== 2 || !second) return first;
  if (!second.length) return [];
  return first.map((entry) => {
    const channels = rowsOf(entry.channels);
    const others = rowsOf(second.find(({ wavelength }) => wavelength === entry.wavelength)?.channels);
    return channels.length ? { ...entry, channels: [...channels, ...others.map(inSecondHalf)] } : entry;
  });
}

const inSecondHalf = ({ fiberNumberLocal, fiberNumberRemote, ...channel }: Tier1MpoChannel): Tier1MpoChannel => ({
  ...channel,
  fiberNumberLocal: fiberNumberLocal && fiberNumberLocal + 12,
  fiberNumberRemote: fiberNumberRemote && fiberNumberRemote + 12,
});
