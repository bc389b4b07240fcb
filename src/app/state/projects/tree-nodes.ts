import type { ProjectTreeNode } from '#bridge/db';
import { naturalOrder } from '#kit/text/compare';

/** The project and nine levels of folders below it. */
export const MAXIMUM_PROJECT_LEVELS = 10;

type Nodes = readonly ProjectTreeNode[];

export function findNode(nodes: Nodes, id: string | undefined): ProjectTreeNode | undefined {
  for (const node of nodes) {
    const found = node.id === id ? node : findNode(node.children, id);
    if (found) return found;
  }
  return undefined;
}

/** Sorts the nodes of every level. */
export function sortByName(nodes: Nodes, locale: string): ProjectTreeNode[] {
  const compare = naturalOrder(locale);
  const sorted = (level: Nodes): ProjectTreeNode[] =>
    level
      .map((node) => ({ ...node, children: sorted(node.children) }))
      .sort((one, other) => compare(one.name, other.name));
  return sorted(nodes);
}
