import type { InspectionEndFace, InspectionImage, InspectionImages, InspectionTest, InspectionZone } from '#cdm';
import { columnsOf } from '../columns.ts';
import { rowsOf } from './rows-of.ts';

const { text, status } = columnsOf<InspectionZone>();
export const zoneColumns = [
  text('name', 'Zone'),
  status('passesAll', 'Passes All'),
  status('passesDefects', 'Defects'),
  status('passesScratches', 'Scratches'),
];

export interface StoredPicture extends Omit<InspectionImage, 'encoding'> {
  /** "image/jpeg" */
  readonly mediaType: string;
}
/** What the microscope saw. */
export interface EndFacePicture extends StoredPicture {
  /** A drawing to lay over it. */
  readonly overlay?: StoredPicture;
}
/** The same picture in both magnifications. */
export interface PictureRow {
  readonly lowMag?: EndFacePicture;
  readonly highMag?: EndFacePicture;
}

export interface EndFaceReading {
  /** From 1, as the document lists them. */
  readonly number: number;
  readonly verdict?: string;
  /** Nobody looked at it: a cross stands for its picture. */
  readonly isSkipped: boolean;
  /** One that was not evaluated has the zones of another, without verdicts. */
  readonly zones: readonly InspectionZone[];
  readonly plainPictures: readonly PictureRow[];
  /** With the zones drawn over them, and as the instrument drew them in. */
  readonly overlaidPictures: readonly PictureRow[];
}

/** The end faces of a connector: one of a single fibre, or all of a multi-fibre connector. */
export function inspectionView({ configuration, results: { data } }: InspectionTest) {
  const stored = rowsOf(data?.endfaces);
  const zones = stored.find(({ overallEvaluationResult }) => overallEvaluationResult)?.overallEvaluationResult?.zones;
  const zonesWithoutVerdicts = rowsOf(zones).map(({ name }) => ({ name }));
  const endFaces = stored.map((face, index) => readEndFace(face, index + 1, zonesWithoutVerdicts));
  const endFacesInRow = (wantedRow: number) =>
    stored
      .map(({ rowPos, columnPos = 0 }, index) => ({ row: rowOf(rowPos), columnPos, face: endFaces[index]! }))
      .filter(({ row }) => row === wantedRow)
      .sort((one, other) => one.columnPos - other.columnPos)
      .map(({ face }) => face);
  return {
    profileName: configuration?.profileName,
    opticalSettingName: configuration?.opticalSettingName,
    endFaces,
    /** As they stand on the connector. */
    rows: [1, 2, 3, 4].map(endFacesInRow).filter((row) => row.length),
    /** The whole face of a multi-fibre connector. */
    connector: pictureOf(data?.connectorImage, data?.connectorImage?.encoding ?? 'jpeg'),
  };
}

/** Connectors have up to four rows; an end face without a row stands in the first one. */
function rowOf(rowPos: number | undefined): number {
  if (!rowPos) return 1;
  return [1, 2, 3].includes(rowPos) ? rowPos : 4;
}

function readEndFace(
  face: InspectionEndFace,
  number: number,
  zonesWithoutVerdicts: readonly InspectionZone[],
): EndFaceReading {
  const { status, images, overallEvaluationResult: evaluation } = face;
  const { lowMag, highMag } = images ?? {};
  const pictureRow = (picture: (images?: InspectionImages) => EndFacePicture | undefined): PictureRow[] => {
    const both = { lowMag: picture(lowMag), highMag: picture(highMag) };
    return both.lowMag || both.highMag ? [both] : [];
  };
  const hasImage = (kind: keyof InspectionImages) => lowMag?.[kind] || highMag?.[kind];
  return {
    number,
    verdict: status?.toUpperCase(),
    isSkipped: !evaluation && !images,
    zones: evaluation ? rowsOf(evaluation.zones) : zonesWithoutVerdicts,
    plainPictures: pictureRow(plain),
    overlaidPictures: [...(hasImage('overlaysImage') ? pictureRow(overlaid) : []), ...pictureRow(drawnInto)],
  };
}

/** Instruments name no or a wrong type for these pictures. */
const plain = (images?: InspectionImages) => pictureOf(images?.fiberImage, 'jpeg');
const drawnInto = (images?: InspectionImages) => pictureOf(images?.fiberAndOverlaysImage, 'jpeg');
function overlaid(images?: InspectionImages): EndFacePicture | undefined {
  const picture = plain(images);
  return picture && { ...picture, overlay: pictureOf(images?.overlaysImage, 'svg+xml') };
}

function pictureOf(image: InspectionImage | undefined, type: string): StoredPicture | undefined {
  return (
    image && { dataBase64: image.dataBase64, width: image.width, height: image.height, mediaType: `image/${type}` }
  );
}
