const doNothing = () => undefined;

/** Stands for the services of the host where only one part of it runs. It logs and pushes nothing. */
export const silentHost = {
  push: doNothing,
  log: { debug: doNothing, info: doNothing, warn: doNothing, error: doNothing, fatal: doNothing },
  sealKey: doNothing,
};
