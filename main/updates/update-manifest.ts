export interface UpdateManifest {
  version: string;
  /** The address of the download, relative to the feed. */
  path: string;
  /** In base64. */
  sha512: string;
}

/** Reads the three values that matter from the YAML of a feed. Returns undefined when one is missing. */
export function readManifest(text: string): UpdateManifest | undefined {
  const value = (name: string) => new RegExp(`^${name}:\\s*['"]?([^'"\\r\\n]+?)['"]?\\s*$`, 'm').exec(text)?.[1];
  const version = value('version');
  const path = value('path');
  const sha512 = value('sha512');
  return version && path && sha512 ? { version, path, sha512 } : undefined;
}
