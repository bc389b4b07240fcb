import type { TestRecord } from './test-record.ts';

export type OpticalLossTest = TestRecord<'opticalloss', OpticalLossResultData, OpticalLossConfiguration>;
export type PowerMeterTest = TestRecord<'powermeter', PowerMeterResultData, PowerMeterConfiguration>;
export type OpticalPowerMpoTest = TestRecord<'opticalpowermpo', OpticalPowerMpoResultData, object>;

export interface OpticalLossResultData {
  measuredResults?: OpticalLossReading[];
  autoLambdaDetected?: string | number | boolean;
}

export interface OpticalLossReading {
  wavelength?: number;
  loss?: number;
  testStatus?: string;
  /** dBm. */
  referencePower?: number;
  referencePowerTime?: string;
  modulation?: string;
}

export interface OpticalLossConfiguration {
  alarmsMode?: string;
  autoLambdaEnabled?: boolean;
  limits?: { wavelength: number | string; lowerLimit?: number; upperLimit?: number }[];
}

export interface PowerMeterResultData {
  measuredResults?: PowerMeterReading[];
}

export interface PowerMeterReading {
  wavelengthNm?: number | string;
  absoluteTestStatus?: string | boolean;
  relativePowerdB?: number;
  absolutePowerpW?: number;
  absolutePowerdBm?: number;
  measuredLevel?: number | string;
  modulation?: string;
}

export interface PowerMeterConfiguration {
  alarmsMode?: string;
  measurementMode?: string;
  powerMeterType?: string;
  autoLambdaEnable?: boolean;
  /** If this is exactly "db", powers are relative to the reference of the instrument. */
  powerUnit?: string;
  setup?: { wavelengthNm?: number; lowerThresholddBm?: number; upperThresholddBm?: number }[];
}

export interface OpticalPowerMpoResultData {
  optical?: MpoFiberPower[];
}

export interface MpoFiberPower {
  fiberNumber?: number;
  /** dBm. */
  power?: number;
  powerTestStatus?: string;
  signalStatus?: string;
}
