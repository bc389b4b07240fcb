const doNothing = () => undefined;

/** Replaces the services of the host in tests that run only one part of it. Logs and events go nowhere. */
export const silentHost = {
  push: doNothing,
  log: { debug: doNothing, info: doNothing, warn: doNothing, error: doNothing, fatal: doNothing },
  sealKey: doNothing,
};
