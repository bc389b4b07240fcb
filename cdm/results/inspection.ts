import type { TestRecord } from './test-record.ts';

export type InspectionTest = TestRecord<'fiberInspection', FiberInspectionResultData, InspectionConfiguration>;

export interface InspectionConfiguration {
  profileName?: string;
  opticalSettingName?: string;
  connectorType?: string;
  connectorDefinitionName?: string;
}

export interface FiberInspectionResultData {
  /** More than one for a multi-fibre connector. */
  endfaces?: InspectionEndFace[];
  /** The whole face of a multi-fibre connector. */
  connectorImage?: InspectionImage;
}

export interface InspectionEndFace {
  /** "pass", "fail" or "ignored"; an ignored one may have neither pictures nor evaluation. */
  status?: string;
  /** Counts from 1. */
  rowPos?: number;
  columnPos?: number;
  images?: { lowMag?: InspectionImages; highMag?: InspectionImages };
  overallEvaluationResult?: InspectionEvaluation;
}

export interface InspectionEvaluation {
  passesAll?: boolean;
  /** In the same order on all end faces of a result. */
  zones?: InspectionZone[];
}

export interface InspectionZone {
  name?: string;
  passesAll?: boolean;
  passesDefects?: boolean;
  passesScratches?: boolean;
  /** Micrometres. */
  innerDiameterUM?: number;
  outerDiameterUM?: number;
}

export interface InspectionImages {
  fiberImage?: InspectionImage;
  /** A drawing to lay over `fiberImage`. */
  overlaysImage?: InspectionImage;
  fiberAndOverlaysImage?: InspectionImage;
}

export interface InspectionImage {
  dataBase64: string;
  /** "jpeg" or "png". */
  encoding?: string;
  width?: number;
  height?: number;
}
