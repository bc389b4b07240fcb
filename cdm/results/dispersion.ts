import type { Fiber, TestRecord } from './test-record.ts';

export type AttenuationProfileTest = TestRecord<'ap', ApResultData, SpectralConfiguration>;
export type ChromaticDispersionTest = TestRecord<'cd', CdResultData, SpectralConfiguration>;
export type PmdTest = TestRecord<'pmd', PmdResultData, SpectralConfiguration>;

export interface SpectralConfiguration {
  fiber?: Fiber;
  fiberLengthM?: number;
  acquisitionBand?: string;
  /** With "Full", the user can choose a part of the range to be shown. */
  displayWavelengthBand?: string;
  wavelengthIncrNm?: number;
  alarmThresholds?: { txInterface?: string };
}

export interface ApResultData {
  measuredResults?: ApRow[];
  acquisitionRangeNm?: string | number;
  apReference?: { bbsType?: string; referenceTime?: string };
  /** Only in copies made for reports. */
  displayMeasuredResults?: ApRow[];
  wavelengthDisplaySummary?: WavelengthDisplaySummary;
}

export interface ApRow {
  wavelengthNm?: number;
  attenuationdBPerKm?: number;
  totalLossdB?: number;
}

export interface CdResultData {
  measuredResults?: CdRow[];
  zeroDispersionWavelengthNm?: number;
  /** ps/(nm²·km). */
  zeroDispersionSlopePsPerNmNmKm?: number;
  /** Only in copies made for reports. */
  displayMeasuredResults?: CdRow[];
  wavelengthDisplaySummary?: WavelengthDisplaySummary;
}

export interface CdRow {
  wavelengthNm?: number;
  dispersionPsPerNm?: number;
  coeffDispersionPsPerNmkm?: number;
  slopePsPerNmNmKm?: number;
}

/** Which part of the measured band a report shows. */
export interface WavelengthDisplaySummary {
  rangeLabel?: string;
  incrementNm?: number;
}

export interface PmdResultData {
  measuredResults?: PmdSweep[];
  acquisitionRangeNm?: string | number;
  analysisMeasurementRangeNm?: string | number;
}

export interface PmdSweep {
  sweepDateTime?: string;
  firstOrderDelayPs?: number;
  /** ps/√km. */
  firstOrderCoeffPsPerSqrtKm?: number;
  secondOrderDelayPsPerNm?: number;
  secondOrderCoeffPsPerNmKm?: number;
}
