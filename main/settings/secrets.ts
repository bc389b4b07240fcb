import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const NONCE = 12;
const TAG = 16;

/** Keeps what must not be read in a file. */
export interface Secrets {
  seal(text: string): string;
  /** Nothing when the text was sealed elsewhere. */
  open(sealed: string): string | undefined;
}

/** Keeps logins unreadable in a copied database: their key stands in a file that only this user can read. */
export function openSecrets(folder: string): Secrets {
  const key = readKey(folder);
  return {
    seal(text) {
      const nonce = randomBytes(NONCE);
      const cipher = createCipheriv('aes-256-gcm', key, nonce);
      const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
      return Buffer.concat([nonce, cipher.getAuthTag(), body]).toString('base64');
    },
    open(sealed) {
      const bytes = Buffer.from(sealed, 'base64');
      try {
        const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, NONCE));
        decipher.setAuthTag(bytes.subarray(NONCE, NONCE + TAG));
        return decipher.update(bytes.subarray(NONCE + TAG), undefined, 'utf8') + decipher.final('utf8');
      } catch {
        return undefined;
      }
    },
  };
}

function readKey(folder: string): Buffer {
  const file = join(folder, 'secrets.key');
  try {
    const key = readFileSync(file);
    if (key.length === 32) return key;
  } catch {
    // the first start
  }
  const key = randomBytes(32);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, key, { mode: 0o600 });
  return key;
}
