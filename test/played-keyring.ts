import type { Keyring } from '../main/settings/keyring.ts';

/** A keyring that forgets everything with the test. */
export function playedKeyring(): Keyring {
  let stored: string | null = null;
  return {
    read: async () => stored,
    async write(text) {
      stored = text;
    },
  };
}

/** As on a computer without one. */
export const noKeyring: Keyring = {
  read: () => Promise.reject(new Error('There is no keyring')),
  write: () => Promise.reject(new Error('There is no keyring')),
};
