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
  /** Such as "image/jpeg". */
  readonly mediaType: string;
}
/** A picture taken by the microscope. */
export interface EndFacePicture extends StoredPicture {
  /** A drawing to lay over the picture. */
  readonly overlay?: StoredPicture;
}
/** The same picture in both magnifications. */
export interface PictureRow {
  readonly lowMag?: EndFacePicture;
  readonly highMag?: EndFacePicture;
}

export interface EndFaceReading {
  /** From 1, in the order of the document. */
  readonly number: number;
  readonly verdict?: string;
  /** Whether nobody has inspected it. A cross is then shown in place of a picture. */
  readonly isSkipped: boolean;
  /** An end face that was not evaluated gets the zones of another one, without verdicts. */
  readonly zones: readonly InspectionZone[];
  readonly plainPictures: readonly PictureRow[];
  /**
   * Pictures with a drawing of the zones laid over them, then pictures into which the instrument has drawn the zones.
   */
  readonly overlaidPictures: readonly PictureRow[];
}

/** Reads the end faces of a connector: one of a single fibre, or all of a multi-fibre connector. */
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
    /** The end faces in the order of the connector, row by row. */
    rows: [1, 2, 3, 4].map(endFacesInRow).filter((row) => row.length),
    /** The whole face of a multi-fibre connector. */
    connector: pictureOf(data?.connectorImage, data?.connectorImage?.encoding ?? 'jpeg'),
  };
}

/** Returns the row of an end face, from 1 to 4. An end face without a stored row is in the first one. */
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

/** The types of these pictures are fixed, because instruments store none or a wrong one. */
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
