import type { CDM, TestType } from '#cdm';
import { combinedDocument } from './combined-document.ts';
import { attenuationProfileDocument, chromaticDispersionDocument, pmdDocument } from './dispersion-documents.ts';
import { inspectionDocument } from './inspection-document.ts';
import { opticalLossDocument, opticalPowerMpoDocument, powerMeterDocument } from './loss-and-power-documents.ts';
import { otdrDocument } from './otdr-document.ts';
import { clarponDocument, ontDetectionDocument } from './pon-documents.ts';
import { tier1Document, tier1MpoDocument, tier1MpoReferenceDocument } from './tier1-documents.ts';

interface CommonOptions {
  readonly testTime?: string;
  readonly seed?: number;
}

/** Builders of a result document for each test type, in the form that is stored. */
export const documents: Readonly<Record<TestType, (options?: CommonOptions) => CDM>> = {
  OTDR: otdrDocument,
  pmd: pmdDocument,
  clarpon: clarponDocument,
  tier1: tier1Document,
  tier1mpo: tier1MpoDocument,
  tier1mporeference: tier1MpoReferenceDocument,
  ravlin: combinedDocument,
  fiberInspection: inspectionDocument,
  ontdetection: ontDetectionDocument,
  opticalloss: opticalLossDocument,
  powermeter: powerMeterDocument,
  opticalpowermpo: opticalPowerMpoDocument,
  cd: chromaticDispersionDocument,
  ap: attenuationProfileDocument,
};
