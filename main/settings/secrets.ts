import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { Keyring } from './keyring.ts';

const KEY_BYTES = 32;
const NONCE_BYTES = 12;
const TAG_BYTES = 16;
/** Tells sealed texts from those that were stored in the clear. */
const SEALED_PREFIX = 'sealed:';

/** Keeps what must not be read in a file. */
export interface Secrets {
  /** Nothing where the system has no keyring. */
  seal(text: string): Promise<string | undefined>;
  /** Nothing when the text was sealed for another user or on another computer. One never sealed comes back as it is. */
  open(sealed: string): Promise<string | undefined>;
}

/** Seals with a key that only the keyring has: a copy of the user's folder tells nothing. */
export function openSecrets(keyring: Keyring): Secrets {
  let keyPromise: Promise<Buffer> | undefined;
  /** A keyring that could not be read may be unlocked by the next time. */
  const getKey = () => {
    keyPromise ??= readKey(keyring);
    keyPromise.catch(() => {
      keyPromise = undefined;
    });
    return keyPromise.catch(() => undefined);
  };
  return {
    async seal(text) {
      const key = await getKey();
      if (!key) return undefined;
      const nonce = randomBytes(NONCE_BYTES);
      const cipher = createCipheriv('aes-256-gcm', key, nonce);
      const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
      return SEALED_PREFIX + Buffer.concat([nonce, cipher.getAuthTag(), body]).toString('base64');
    },
    async open(sealed) {
      if (!sealed.startsWith(SEALED_PREFIX)) return sealed;
      const key = await getKey();
      if (!key) return undefined;
      const bytes = Buffer.from(sealed.slice(SEALED_PREFIX.length), 'base64');
      try {
        const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, NONCE_BYTES));
        decipher.setAuthTag(bytes.subarray(NONCE_BYTES, NONCE_BYTES + TAG_BYTES));
        return decipher.update(bytes.subarray(NONCE_BYTES + TAG_BYTES), undefined, 'utf8') + decipher.final('utf8');
      } catch {
        return undefined;
      }
    },
  };
}

async function readKey(keyring: Keyring): Promise<Buffer> {
  const stored = Buffer.from((await keyring.read()) ?? '', 'base64');
  if (stored.length === KEY_BYTES) return stored;
  const key = randomBytes(KEY_BYTES);
  await keyring.write(key.toString('base64'));
  return key;
}
