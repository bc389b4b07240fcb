import type { InspectionImages, InspectionTest } from '#cdm';

export interface Picture {
  readonly address: string;
  /** A drawing to lay over it. */
  readonly overlay?: string;
}
export interface PictureRow {
  readonly lowMag?: Picture;
  readonly highMag?: Picture;
}

/** The inspection of a single end face as its view shows it. */
export function endFaceView({ configuration, results }: InspectionTest) {
  const face = results.data?.endfaces?.[0];
  const { lowMag, highMag } = face?.images ?? {};
  const row = (picture: (images?: InspectionImages) => Picture | undefined): PictureRow => ({
    lowMag: picture(lowMag),
    highMag: picture(highMag),
  });
  return {
    profileName: configuration?.profileName,
    opticalSettingName: configuration?.opticalSettingName,
    zones: face?.overallEvaluationResult?.zones ?? [],
    plainPictures: [row(plain)],
    /** What the low magnification has, decides. */
    overlaidPictures: [
      ...(lowMag?.overlaysImage ? [row(overlaid)] : []),
      ...(lowMag?.fiberAndOverlaysImage ? [row(drawnInto)] : []),
    ],
  };
}

const address = (type: string, image: { dataBase64: string } | undefined) =>
  image && `data:image/${type};base64,${image.dataBase64}`;

function plain(images?: InspectionImages): Picture | undefined {
  const fiber = address('jpeg', images?.fiberImage);
  return fiber ? { address: fiber } : undefined;
}
function overlaid(images?: InspectionImages): Picture | undefined {
  const picture = plain(images);
  return picture && { ...picture, overlay: address('svg+xml', images?.overlaysImage) };
}
const drawnInto = (images?: InspectionImages) => plain({ fiberImage: images?.fiberAndOverlaysImage });
