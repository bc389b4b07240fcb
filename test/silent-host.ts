const nothing = () => undefined;

/** What the host lends to its parts, for programs that only work with one of them. */
export const silentHost = {
  push: nothing,
  log: { debug: nothing, info: nothing, warn: nothing, error: nothing, fatal: nothing },
  sealKey: nothing,
};
