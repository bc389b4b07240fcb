import type { InspectionImage, InspectionImages } from '#cdm';
import { randomNumbers } from './fiber-link.ts';
import { pngFile } from './png-file.ts';

const zoneRadii = [0.1, 0.46, 0.49, 0.95]; // as fractions of half the picture's width

/** Draws the end of a fibre under a microscope, with specks and a scratch, and its zones as an overlay. */
export function endFacePictures(seed: number, size = 120, zoom = 1): InspectionImages {
  const random = randomNumbers(seed);
  const specks = Array.from({ length: 6 }, () => [random() * 2 - 1, random() * 2 - 1, random() * 0.03 + 0.01] as const);
  const scratchOffset = random() - 0.5;
  const scratchSlope = random() - 0.5;

  const grey = (column: number, row: number) => {
    const x = ((2 * column) / size - 1) / zoom;
    const y = ((2 * row) / size - 1) / zoom;
    const radius = Math.hypot(x, y);
    if (specks.some(([speckX, speckY, speckRadius]) => Math.hypot(x - speckX, y - speckY) < speckRadius)) return 40;
    if (Math.abs(y - scratchOffset - scratchSlope * x) < 0.006) return 95;
    if (radius < 0.07) return 235;
    if (radius < 0.47) return 165;
    return radius < 0.49 ? 60 : 130;
  };
  const circles = zoneRadii.map((radius) => `<circle r="${radius * zoom * 50}"/>`).join('');
  const overlay = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -50 100 100" fill="none" stroke="#2a7de1">${circles}</svg>`;
  return {
    fiberImage: { dataBase64: greyPng(size, grey).toString('base64'), encoding: 'png', width: size, height: size },
    overlaysImage: { dataBase64: btoa(overlay), encoding: 'svg', width: size, height: size },
  };
}

/** Draws a multi-fibre connector from the front: two pin holes and a row of fibres. */
export function connectorPicture(fibers: number): InspectionImage {
  const size = 240;
  const grey = (column: number, row: number) => {
    const isPinHole = Math.min(Math.hypot(column - 20, row - 120), Math.hypot(column - 220, row - 120)) < 12;
    const position = ((column - 40) / 160) * fibers;
    const isFiber = Math.hypot((position - Math.floor(position) - 0.5) * (160 / fibers), row - 120) < 4;
    if (isPinHole || row < 80 || row > 160) return 30;
    return isFiber && position > 0 && position < fibers ? 220 : 110;
  };
  return { dataBase64: greyPng(size, grey).toString('base64'), encoding: 'png', width: size, height: size };
}

function greyPng(size: number, grey: (column: number, row: number) => number): Buffer {
  const pixels = Uint8Array.from({ length: size * size }, (_, i) => grey(i % size, Math.floor(i / size)));
  return pngFile(size, size, 'grey', pixels);
}
