const doNothing = () => undefined;

/** What the host lends to its parts, for programs that only work with one of them. */
export const silentHost = {
  push: doNothing,
  log: { debug: doNothing, info: doNothing, warn: doNothing, error: doNothing, fatal: doNothing },
  sealKey: doNothing,
};
