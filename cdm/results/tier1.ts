import type { TestRecord } from './test-record.ts';

export type Tier1Test = TestRecord<'tier1', Tier1ResultData, Tier1Configuration>;
export type Tier1MpoTest = TestRecord<'tier1mpo', Tier1MpoResultData, Tier1Configuration>;
export type Tier1MpoReferenceTest = TestRecord<'tier1mporeference', Tier1MpoResultData, Tier1Configuration>;

export interface Tier1ResultData {
  /** In the unit that the configuration has as `lengthUnit`. */
  length?: number;
  lengthTestStatus?: string;
  optical?: Tier1Loss[];
}

/** The loss of one fibre at one wavelength in one direction. */
export interface Tier1Loss {
  wavelength?: number | string;
  fiber?: number | string;
  direction?: string;
  loss?: number;
  lossMarginUpper?: number;
  lossTestStatus?: string;
  /** dBm. */
  powerReference?: number;
  powerReferenceTime?: string;
}

export interface Tier1MpoResultData {
  optical?: Tier1MpoWavelength[];
  length?: number;
  lengthTestStatus?: string;
  polarity?: string;
  polarityReference?: string;
  polarityTestStatus?: string;

  // Only reference measurements have the following members.
  referenceDateTime?: string;
  referencePolarity?: Polarity;
  referenceStatus?: string;
  lastVerificationDateTime?: string;
  verificationPolarity?: Polarity;
  verificationStatus?: string;
}

export interface Polarity {
  polarity?: string;
  status?: string;
}

export interface Tier1MpoWavelength {
  wavelength?: number | string;
  channels?: Tier1MpoChannel[];
}

export interface Tier1MpoChannel {
  fiberNumberLocal?: number;
  fiberNumberRemote?: number;
  loss?: number;
  lossMarginUpper?: number;
  lossTestStatus?: string;
  /** dBm. */
  powerReference?: number;
  powerReferenceTime?: string;
}

export interface Tier1Configuration {
  /** One entry for each wavelength. */
  lossLimits?: { wavelength: number | string; upperLimit?: number }[];
  lengthLimit?: number;
  /** A unit that `convertLength` knows, such as "ft". Without a unit, lengths are in metres. */
  lengthUnit?: string;
  testStandard?: string;
  referenceMethod?: string;
  referenceConnectorGrade?: string;
  testType?: string;
  bidirectionalTest?: boolean;
  expectedPolarity?: string;
  evaluatedChannels?: readonly number[] | string;
  connectorSettings?: { name?: string; type?: string; evaluatedChannels?: readonly number[] | string };
  cableSettings?: {
    fiberType?: string;
    manufacturer?: string;
    name?: string;
    propagationDelay?: number;
    refractiveIndex?: number;
  };
  linkCharacteristics?: {
    numberOfConnections?: number;
    lossPerConnection?: number;
    numberOfSplices?: number;
    lossPerSplice?: number;
    lossCoefficients?: { wavelength: number | string; value?: number }[];
  };
  deviceInfoLocal?: Tier1Device;
  deviceInfoRemote?: Tier1Device;
}

export interface Tier1Device {
  name?: string;
  model?: string;
  serialNumber?: string;
  softwareVersion?: string;
  calibrationDate?: string;
}
