import type { StoredChanges } from '#bridge/db';
import type { Written } from '../store/documents.ts';
import { ancestorsOf, APP_SETTINGS, isNode, isResult, type ProjectStoreDocument } from './context.ts';

/** What documents that were written mean for whoever shows projects and results; nothing for notes of the host's own. */
export function storedChanges(written: readonly Written<ProjectStoreDocument>[]): StoredChanges | undefined {
  let [tree, settings] = [false, false];
  const [nodes, results] = [new Set<string>(), new Set<string>()];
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
      const [from, to] = [before, after].map((each) => (each ? ancestorsOf(each) : []));
      for (const id of [...from!, ...to!]) nodes.add(id);
      tree ||= from!.join() !== to!.join();
    }
  }
  return tree || settings || results.size ? { tree, nodes: [...nodes], results: [...results], settings } : undefined;
}
