/**
 * Stores a text that only this user can read, and only on this computer: copies of the user's files don't reveal it.
 */
export interface Keyring {
  /** Returns null before the first `write`. Fails when the system has no keyring, or when it stays locked. */
  read(): Promise<string | null>;
  write(text: string): Promise<void>;
}

const SERVICE = 'Lumatrace';
const ACCOUNT = 'Key of stored logins';
/** Without this, the library would replace a missing keyring by that of the Linux kernel, which forgets its texts. */
const OPTIONS = { linux: { store: 'secret-service' } } as const;

/**
 * The keyring of the system: Credential Manager, Keychain or Secret Service. Its package is loaded when it is first
 * needed.
 */
export function systemKeyring(): Keyring {
  const entry = async () => {
    const { AsyncEntry } = await import('@napi-rs/keyring');
    return new AsyncEntry(SERVICE, ACCOUNT, OPTIONS);
  };
  return {
    read: async () => (await entry()).getPassword(),
    write: async (text) => (await entry()).setPassword(text),
  };
}
