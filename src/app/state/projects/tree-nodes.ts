import type { ProjectTreeNode } from '#bridge/db';

type Nodes = readonly ProjectTreeNode[];

export function findNode(nodes: Nodes, id: string | undefined): ProjectTreeNode | undefined {
  for (const node of nodes) {
    const found = node.id === id ? node : findNode(node.children, id);
    if (found) return found;
  }
  return undefined;
}

/** At every level by name: "Folder 2" before "Folder 10", whatever the letter case. */
export function sortByName(nodes: Nodes, locale: string): ProjectTreeNode[] {
  const { compare } = new Intl.Collator(locale, { numeric: true, sensitivity: 'base' });
  const sorted = (level: Nodes): ProjectTreeNode[] =>
    level
      .map((node) => ({ ...node, children: sorted(node.children) }))
      .sort((one, other) => compare(one.name, other.name));
  return sorted(nodes);
}
