import type { Fields } from '../fields.ts';

/** A place along the cable, such as a manhole, and the event that was found there. */
export type Landmark = ReturnType<typeof readLandmarks>[number];

const smallestLandmark = 33; // bytes, with an empty comment

export function readLandmarks(fields: Fields) {
  return fields.list(fields.u16(), smallestLandmark, () => {
    fields.bytes(8); // number, code, position
    const eventNumber = fields.u16();
    fields.bytes(22); // coordinates, sheath marks, mode field diameter
    return { eventNumber, comment: fields.text() };
  });
}
