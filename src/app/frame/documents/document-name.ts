/** Preview versions have a guide of their own. */
export const documentName = (doc: string, version: string) =>
  doc === 'guide' && /-(alpha|beta)/.test(version) ? 'guide-beta' : doc;
