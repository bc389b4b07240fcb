import type { StoredChanges } from '#bridge/db';
import type { Written } from '../store/documents.ts';
import { ancestorsOf, APP_SETTINGS, isNode, isResult, type ProjectStoreDocument } from './context.ts';

/** Returns what has changed for the screens, or undefined when they show none of these documents. */
export function storedChanges(written: readonly Written<ProjectStoreDocument>[]): StoredChanges | undefined {
  let tree = false;
  let settings = false;
  const nodes = new Set<string>();
  const results = new Set<string>();
  for (const { before, after } of written) {
    const document = after ?? before;
    if (!document) continue;
    if (document._id === APP_SETTINGS) settings = true;
    if (isNode(document)) {
      tree = true;
      nodes.add(document._id);
    }
    if (isResult(document)) {
      results.add(document._id);
      const from = before ? ancestorsOf(before) : [];
      const to = after ? ancestorsOf(after) : [];
      for (const id of [...from, ...to]) nodes.add(id);
      tree ||= from.join() !== to.join();
    }
  }
  return tree || settings || results.size ? { tree, nodes: [...nodes], results: [...results], settings } : undefined;
}
