import type { Keyring } from '../main/settings/keyring.ts';

/** A keyring that only exists in memory. */
export function simulatedKeyring(): Keyring {
  let stored: string | null = null;
  return {
    read: async () => stored,
    async write(text) {
      stored = text;
    },
  };
}

/** Fails as on a computer without a keyring. */
export const noKeyring: Keyring = {
  read: () => Promise.reject(new Error('There is no keyring')),
  write: () => Promise.reject(new Error('There is no keyring')),
};
