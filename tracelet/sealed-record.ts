import { createDecipheriv } from 'node:crypto';

/**
 * A sealed OTDR record consists of "LUMASEAL", a nonce of 12 bytes, the AES-256-GCM tag of 16 bytes, and the encrypted
 * file. The tag authenticates "LUMASEAL" too.
 */
export const sealMagic = new TextEncoder().encode('LUMASEAL');
export const NONCE_BYTES = 12;
const TAG_BYTES = 16;

export type Unsealing = { readonly content: Uint8Array } | { readonly problem: string };

/** Decrypts a `.csor` file. `key` has 64 hexadecimal digits. */
export function decryptCsorBuffer(bytes: Uint8Array, key: string | undefined): Unsealing {
  const contentAt = sealMagic.length + NONCE_BYTES + TAG_BYTES;
  if (bytes.length < contentAt || !sealMagic.every((byte, i) => byte === bytes[i]))
    return { problem: "The file is not a sealed record of Lumatrace. The instrument's own format can't be read." };
  if (!key || !/^[0-9a-f]{64}$/i.test(key))
    return { problem: 'The file is sealed, and no key for sealed records is set.' };

  const nonce = bytes.subarray(sealMagic.length, sealMagic.length + NONCE_BYTES);
  const tag = bytes.subarray(contentAt - TAG_BYTES, contentAt);
  const decipher = createDecipheriv('aes-256-gcm', Buffer.from(key, 'hex'), nonce, { authTagLength: TAG_BYTES });
  decipher.setAAD(sealMagic);
  decipher.setAuthTag(tag);
  const content = decipher.update(bytes.subarray(contentAt));
  try {
    decipher.final();
  } catch {
    return { problem: 'The file was sealed with another key, or it is damaged.' };
  }
  return { content };
}
