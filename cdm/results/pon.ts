import type { TestRecord } from './test-record.ts';

export type OntDetectionTest = TestRecord<'ontdetection', OntDetectionResultData, OntDetectionConfiguration>;
export type ClarponTest = TestRecord<'clarpon', ClarponResultData, ClarponConfiguration>;

/** One record for each kind of PON that the instrument found. */
export interface PonKinds<Kind> {
  gpon?: Kind;
  xgspon?: Kind;
}

export type OntDetectionResultData = PonKinds<DetectedOnt>;

export interface DetectedOnt {
  /** Bytes. */
  oltId?: readonly number[];
  ontId?: number | string;
  /** Bytes. */
  ontSerialNumber?: readonly number[];
  ontStatus?: string;
}

/** `oltIdFormat` is "DEC" or "decimal" in any letter case. Any other text means hexadecimal. */
export interface OntDetectionConfiguration extends PonKinds<{ oltIdFormat?: string; ontSerialNumberFormat?: string }> {
  signalSetup?: string;
}

export type ClarponResultData = PonKinds<PonMeasurement>;

export interface PonMeasurement {
  /** Bytes. */
  oltId?: readonly number[];
  odnClass?: string;
  /** dBm. */
  tol?: number;
  loss?: number;
  /** dBm. */
  powerDownstream?: number;
  powerDownstreamSignalStatus?: string;
  lossTestStatus?: string;
}

export interface ClarponConfiguration extends PonKinds<{ oltIdFormat?: string; odnClassSetup?: string }> {
  ponLocationLabel?: string;
}
