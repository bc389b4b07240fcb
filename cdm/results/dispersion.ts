import type { Fiber, TestRecord } from './test-record.ts';

export type AttenuationProfileTest = TestRecord<'ap', ApResultData, SpectralConfiguration>;
export type ChromaticDispersionTest = TestRecord<'cd', CdResultData, SpectralConfiguration>;
export type PmdTest = TestRecord<'pmd', PmdResultData, SpectralConfiguration>;

export interface SpectralConfiguration {
  fiber?: Fiber;
  fiberLengthM?: number;
  acquisitionBand?: string;
  /** If this is "Full", the user can choose which part of the range is shown. */
  displayWavelengthBand?: string;
  wavelengthIncrNm?: number;
  alarmThresholds?: { txInterface?: string };
}

export interface ApResultData {
  measuredResults?: ApRow[];
  acquisitionRangeNm?: string | number;
  apReference?: { bbsType?: string; referenceTime?: string };
  /** The rows of the table in a report. Only copies made for reports have them. */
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
  /** The rows of the table in a report. Only copies made for reports have them. */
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
