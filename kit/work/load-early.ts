const AFTER_START_MS = 2000;

/**
 * Returns a function that loads code, such as that of a dialog. The code is also loaded soon after the start of the
 * program. From then on the dialog opens at once, and no key that is meant for it reaches the table below.
 */
export function loadEarly<Code>(load: () => Promise<Code>): () => Code | Promise<Code> {
  let loaded: Code | undefined;
  async function loadOnce(): Promise<Code> {
    loaded ??= await load();
    return loaded;
  }
  setTimeout(loadOnce, AFTER_START_MS);
  return () => loaded ?? loadOnce();
}
