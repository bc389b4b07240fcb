import type { CDM, Tier1Configuration, Tier1MpoReferenceTest, Tier1MpoTest, Tier1MpoWavelength, Tier1Test } from '#cdm';
import { randomNumbers } from './fiber-link.ts';

const limits = [
  { wavelength: 1310, upperLimit: 1.5 },
  { wavelength: 1550, upperLimit: 1.2 },
];
const assetInfo = {
  assetType: 'OLTS',
  model: 'DM-L2',
  uniqueId: 'DL-20817',
  serialNo: 'DL-20817',
  swVersion: '2.0.4',
  calibrationDate: '2026-01-20',
};
const referenceTime = '2026-12-17T08:05:09';
const db = (value: number) => Number(value.toFixed(2));

const configuration: Tier1Configuration = {
  lossLimits: limits,
  lengthLimit: 500,
  lengthUnit: 'm',
  testStandard: 'TIA-568.3-D',
  referenceMethod: '1 jumper',
  referenceConnectorGrade: 'Reference',
  testType: 'Loss and length',
  bidirectionalTest: true,
  cableSettings: {
    fiberType: 'OS2',
    manufacturer: 'Demo Cables',
    name: 'OS2 loose tube',
    propagationDelay: 4.9,
    refractiveIndex: 1.468,
  },
  linkCharacteristics: {
    numberOfConnections: 2,
    lossPerConnection: 0.5,
    numberOfSplices: 1,
    lossPerSplice: 0.1,
    lossCoefficients: [
      { wavelength: 1310, value: 0.4 },
      { wavelength: 1550, value: 0.3 },
    ],
  },
  deviceInfoRemote: {
    name: 'Far end',
    model: 'DM-L2R',
    serialNumber: 'DL-20818',
    softwareVersion: '2.0.4',
    calibrationDate: '2026-01-20',
  },
};

export interface Tier1Options {
  readonly fibers: number;
  readonly lengthM: number;
  /** Added to every loss: 1 dB makes the test fail. */
  readonly extraLossDb: number;
  readonly testTime: string;
  readonly location: string;
  readonly seed: number;
}

const defaults: Tier1Options = {
  fibers: 2,
  lengthM: 284.6,
  extraLossDb: 0,
  testTime: '2026-12-17T09:41:30',
  location: 'SR-07 Rack 4',
  seed: 1,
};

/** Loss and length of a duplex link, in both directions. */
export function tier1Document(options: Partial<Tier1Options> = {}): CDM<Tier1Test> {
  const { fibers, lengthM, extraLossDb, testTime, location, seed } = { ...defaults, ...options };
  const random = randomNumbers(seed);
  const optical = limits.flatMap(({ wavelength, upperLimit }) =>
    Array.from({ length: fibers * 2 }, (_, row) => {
      const loss = db(0.45 + random() * 0.4 + extraLossDb);
      return {
        fiber: Math.floor(row / 2) + 1,
        wavelength,
        direction: row % 2 ? 'B->A' : 'A->B',
        ...judged(loss, upperLimit),
        powerReference: db(-20.1 - random()),
        powerReferenceTime: referenceTime,
      };
    }),
  );
  const failed = optical.some(({ lossTestStatus }) => lossTestStatus === 'fail');
  return {
    cdmVersion: '2.2',
    assetInfo,
    workflow: { workOrderId: 'WO-5540', techInfo: { techId: 'T-1180' } },
    tests: [
      {
        type: 'tier1',
        label: 'Tier 1',
        testLocations: [{ label: location }],
        configuration,
        results: {
          status: failed ? 'fail' : 'pass',
          testTime,
          data: { length: lengthM, lengthTestStatus: lengthM > 500 ? 'fail' : 'pass', optical },
        },
      },
    ],
  };
}

/** Loss of twelve fibres in one connector. With `halves: 2` a second test has twelve more fibres of the same cable. */
export function tier1MpoDocument({ halves = 1, ...options }: Partial<Tier1Options> & { halves?: 1 | 2 } = {}) {
  const settings = { ...defaults, ...options };
  const half = (seed: number): Tier1MpoTest => {
    const optical = mpoLosses(seed, settings.extraLossDb);
    const failed = optical.some(({ channels }) => channels?.some(({ lossTestStatus }) => lossTestStatus === 'fail'));
    return {
      type: 'tier1mpo',
      label: 'Tier 1 MPO',
      testLocations: [{ label: settings.location }],
      configuration: { ...configuration, expectedPolarity: 'b', connectorSettings: { name: 'MPO-12', type: 'MPO' } },
      results: {
        status: failed ? 'fail' : 'pass',
        testTime: settings.testTime,
        data: {
          length: settings.lengthM,
          lengthTestStatus: 'pass',
          polarity: 'b',
          polarityReference: 'a',
          polarityTestStatus: 'pass',
          optical,
        },
      },
    };
  };
  const document: CDM<Tier1MpoTest> = { cdmVersion: '2.2', assetInfo, tests: [half(settings.seed)] };
  if (halves === 2) document.tests.push(half(settings.seed + 1));
  return document;
}

export function tier1MpoReferenceDocument(options: Partial<Tier1Options> = {}): CDM<Tier1MpoReferenceTest> {
  const { testTime, location, seed } = { ...defaults, ...options };
  return {
    cdmVersion: '2.2',
    assetInfo,
    tests: [
      {
        type: 'tier1mporeference',
        label: 'Tier 1 MPO Reference',
        testLocations: [{ label: location }],
        configuration: { ...configuration, expectedPolarity: 'a', connectorSettings: { name: 'MPO-12', type: 'MPO' } },
        results: {
          status: 'pass',
          testTime,
          data: {
            optical: mpoLosses(seed, -0.3),
            referenceDateTime: referenceTime,
            referencePolarity: { polarity: 'a', status: 'pass' },
            referenceStatus: 'pass',
            lastVerificationDateTime: testTime,
            verificationPolarity: { polarity: 'a', status: 'pass' },
            verificationStatus: 'pass',
          },
        },
      },
    ],
  };
}

function mpoLosses(seed: number, extraLossDb: number): Tier1MpoWavelength[] {
  const random = randomNumbers(seed);
  return limits.map(({ wavelength, upperLimit }) => ({
    wavelength,
    channels: Array.from({ length: 12 }, (_, fiber) => ({
      fiberNumberLocal: fiber + 1,
      fiberNumberRemote: 12 - fiber,
      ...judged(db(0.35 + random() * 0.5 + extraLossDb), upperLimit),
      powerReference: db(-21 - random()),
      powerReferenceTime: referenceTime,
    })),
  }));
}

const judged = (loss: number, upperLimit: number) => ({
  loss,
  lossMarginUpper: db(upperLimit - loss),
  lossTestStatus: loss > upperLimit ? 'fail' : 'pass',
});
