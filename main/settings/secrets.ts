import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { Keyring } from './keyring.ts';

const KEY_BYTES = 32;
const NONCE_BYTES = 12;
const TAG_BYTES = 16;
/** Distinguishes encrypted texts from those that were stored as they are. */
const SEALED_PREFIX = 'sealed:';

/** Encrypts secret texts, such as access tokens, before they are stored in a file. */
export interface Secrets {
  /** Returns undefined when the system has no keyring. */
  seal(text: string): Promise<string | undefined>;
  /**
   * Returns undefined when the text was encrypted for another user or on another computer. A text that was never
   * encrypted is returned as it is.
   */
  open(sealed: string): Promise<string | undefined>;
}

/** The key is only in the keyring, so a copy of the user's folder reveals nothing. */
export function openSecrets(keyring: Keyring): Secrets {
  let keyPromise: Promise<Buffer> | undefined;
  /** Reads the key once. After a failure it tries again the next time: the user may have unlocked the keyring. */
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
