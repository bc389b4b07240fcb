const nothing = () => undefined;

/** What the host lends to its parts, for programs that only work with one of them. */
export const silentHost = {
  push: nothing,
  log: { debug: nothing, info: nothing, warn: nothing, error: nothing, fatal: nothing },
  /** Reversible, and unlike the text itself. */
  secrets: {
    seal: (text: string) => Buffer.from(text).toString('base64'),
    open: (sealed: string) => Buffer.from(sealed, 'base64').toString(),
  },
  sealKey: nothing,
};
