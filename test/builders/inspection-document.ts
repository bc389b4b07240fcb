/*
 * Builds an inspection result with one end face per fibre, either skipped or judged zone by zone.
 * Verdicts are drawn from a seed and rise from zone to face to document. More than one fibre turns
 * the connector into an MPO and adds a picture of the whole connector.
 */
import type { InspectionEndFace, InspectionTest } from '#cdm';
import { connectorPicture, endFacePictures } from './end-face-picture.ts';
import { randomNumbers } from './fiber-link.ts';
import { oneTestDocument, type ResultOptions } from './one-test-document.ts';

const zones = [
  { name: 'Core', innerDiameterUM: 0, outerDiameterUM: 25 },
  { name: 'Cladding', innerDiameterUM: 25, outerDiameterUM: 115 },
  { name: 'Adhesive', innerDiameterUM: 115, outerDiameterUM: 135 },
  { name: 'Contact', innerDiameterUM: 135, outerDiameterUM: 250 },
];

interface InspectionOptions extends ResultOptions {
  /** 1 for a connector with a single fibre, more for an MPO connector. */
  readonly fibers: number;
  /** Indices of the end faces that the tester skipped. */
  readonly ignored: readonly number[];
}

export function inspectionDocument(options: Partial<InspectionOptions> = {}) {
  const { fibers = 1, ignored = [], seed = 1 } = options;
  // Each face has its own seed, so skipping one leaves the others unchanged. With seed 1, the face
  // at index 3 uses seed 4.
  const endfaces = Array.from({ length: fibers }, (_, fiber) =>
    ignored.includes(fiber) ? { status: 'ignored', rowPos: 1, columnPos: fiber + 1 } : endFace(fiber, seed + fiber),
  );
  const data = { endfaces, ...(fibers > 1 && { connectorImage: connectorPicture(fibers) }) };
  const configuration = {
    profileName: 'IEC 61300-3-35 SM UPC',
    opticalSettingName: 'Default',
    connectorType: fibers > 1 ? 'MPO' : 'LC',
    connectorDefinitionName: fibers > 1 ? `MPO-${fibers}` : 'LC/UPC',
  };
  // Skipped faces do not count against the result; even a document with nothing but skipped faces
  // passes.
  const status = endfaces.some((face) => face.status === 'fail') ? 'fail' : 'pass';
  return oneTestDocument<InspectionTest>(
    { type: 'fiberInspection', label: 'Inspection', configuration, data },
    { status, ...options },
  );
}

function endFace(fiber: number, seed: number): InspectionEndFace {
  const random = randomNumbers(seed);
  // Each zone takes two numbers in a fixed order, so adding or moving a zone changes the verdicts
  // after it. If the numbers are spread evenly from 0 to 1, a face passes all eight checks with
  // 0.96^8, about 72 %.
  const judged = zones.map((zone) => {
    const passesDefects = random() > 0.04;
    const passesScratches = random() > 0.04;
    return { ...zone, passesAll: passesDefects && passesScratches, passesDefects, passesScratches };
  });
  const passesAll = judged.every((zone) => zone.passesAll);
  return {
    status: passesAll ? 'pass' : 'fail',
    rowPos: 1,
    columnPos: fiber + 1,
    images: { lowMag: endFacePictures(seed), highMag: endFacePictures(seed, 120, 2) },
    overallEvaluationResult: { passesAll, zones: judged },
  };
}
