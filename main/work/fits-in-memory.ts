/** For one answer that the host reads itself. The largest true ones, with pictures of 24 end faces, stay below it. */
const MOST = 700 * 2 ** 20;
/** A text is in memory up to five times while it arrives, is read and goes on to the screens. */
export const COPIES = 5;
/** Each value, name and list takes up to this beside its text. */
const EACH = 80;

/** Whether JSON text can be read: small values take 40 times their length. */
export function fitsInMemory(text: Uint8Array, most = MOST): boolean {
  const room = most - COPIES * text.length;
  return room > EACH * text.length || room > EACH * countMarks(text);
}

const isMark = Uint8Array.from({ length: 256 }, (_, byte) => Number('",[{'.includes(String.fromCharCode(byte))));

/** Each value, name and list of JSON text begins with one of these marks. */
export function countMarks(text: Uint8Array): number {
  let marks = 0;
  for (let at = 0; at < text.length; at++) marks += isMark[text[at] ?? 0] ?? 0;
  return marks;
}
