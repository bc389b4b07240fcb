/** For one answer that the host reads itself. The largest true ones, with pictures of 24 end faces, stay below it. */
const MOST = 700 * 2 ** 20;
/** A text is in memory up to five times while it arrives, is read and goes on to the screens. */
export const COPIES = 5;
/** Each value, name and list takes up to this beside its text, and begins with one of these marks. */
const EACH = 80;
const isMark = Uint8Array.from({ length: 256 }, (_, byte) => Number('",[{'.includes(String.fromCharCode(byte))));

/** Whether JSON text can be read: small values take 40 times their length. */
export function fitsInMemory(text: Uint8Array, most = MOST): boolean {
  let room = most - COPIES * text.length;
  if (room > EACH * text.length) return true;
  for (let at = 0; at < text.length; at++) room -= EACH * (isMark[text[at] ?? 0] ?? 0);
  return room > 0;
}
