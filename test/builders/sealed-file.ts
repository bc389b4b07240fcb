import { createCipheriv, randomBytes } from 'node:crypto';
import { nonceSize, sealMagic } from '../../tracelet/sealed-record.ts';

/** A `.csor` file around an OTDR record; `key` has 64 hexadecimal digits. */
export function sealedFile(content: Uint8Array, key: string): Uint8Array {
  const nonce = randomBytes(nonceSize);
  const cipher = createCipheriv('aes-256-gcm', Buffer.from(key, 'hex'), nonce).setAAD(sealMagic);
  const sealed = [cipher.update(content), cipher.final()];
  return new Uint8Array(Buffer.concat([sealMagic, nonce, cipher.getAuthTag(), ...sealed]));
}
