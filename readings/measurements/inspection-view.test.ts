import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { InspectionEndFace } from '#cdm';
import { inspectionDocument } from '#test/builders/inspection-document';
import { inspectionView } from './inspection-view.ts';

const [stored] = inspectionDocument().tests;
const view = (...endfaces: InspectionEndFace[]) =>
  inspectionView({ ...stored, results: { ...stored.results, data: { endfaces } } });

test('end faces stand as on the connector and keep their numbers', () => {
  const at = (rowPos?: number, columnPos?: number) => ({ rowPos, columnPos });
  const { rows } = view(at(2, 2), at(2, 1), at(7), at(0, 5), at(undefined, 4), at(-1), at(1, 4));
  assert.deepEqual(
    rows.map((row) => row.map(({ number }) => number)),
    [
      [5, 7, 4],
      [2, 1],
      [3, 6],
    ],
  );
  assert.deepEqual(view().rows, []);
});

test('an end face that nobody looked at has the zones of the others, without verdicts', () => {
  const zones = [{ name: 'Core', passesAll: true, outerDiameterUM: 25 }];
  const image = { dataBase64: 'AA==', width: 350, height: 350 };
  const { endFaces } = view(
    { status: 'ignored' },
    { status: 'pass', overallEvaluationResult: { zones }, images: { highMag: { fiberImage: image } } },
    { images: { lowMag: { fiberImage: image, overlaysImage: image }, highMag: { fiberImage: image } } },
  );
  assert.deepEqual(
    endFaces.map(({ verdict, isSkipped, ...face }) => [verdict, isSkipped, face.zones, face.plainPictures.length]),
    [
      ['IGNORED', true, [{ name: 'Core' }], 0],
      ['PASS', false, zones, 1],
      [undefined, false, [{ name: 'Core' }], 1],
    ],
  );
  const picture = { ...image, mediaType: 'image/jpeg' };
  assert.deepEqual(endFaces[1]!.overlaidPictures, []);
  assert.deepEqual(endFaces[2]!.overlaidPictures, [
    {
      lowMag: { ...picture, overlay: { ...image, mediaType: 'image/svg+xml' } },
      highMag: { ...picture, overlay: undefined },
    },
  ]);
});
