/** Keeps one text for this user of this computer, out of reach of other users and of copied files. */
export interface Keyring {
  /** Nothing before the first `write`. Fails where the system has no keyring, or it stays locked. */
  read(): Promise<string | null>;
  write(text: string): Promise<void>;
}

const SERVICE = 'Lumatrace';
const ACCOUNT = 'Key of stored logins';
/** Without this the kernel's keyring takes the place of a missing one, and that forgets. */
const OPTIONS = { linux: { store: 'secret-service' } } as const;

/** The system's own: Credential Manager, Keychain or Secret Service. It is loaded when it is first needed. */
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
