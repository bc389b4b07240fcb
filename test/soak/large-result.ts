import { inspectionDocument } from '#test/builders/inspection-document';

const picture = Buffer.alloc(2 ** 20, 'A');

/** The text of a true result in parts: a connector of 24 fibres, with a picture of 1 MB for each of 49 views. */
export function* largeResult() {
  const text = JSON.stringify(inspectionDocument({ fibers: 24 }), (name, value) =>
    name === 'dataBase64' && value.length > 1000 ? '#' : value,
  );
  for (const [place, part] of text.split('#').entries()) {
    if (place) yield picture;
    yield Buffer.from(part);
  }
}
