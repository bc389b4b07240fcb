import type { ResultsGridRow } from '#cdm';

/** Only a few: thirty thousand rows take about 30 MB. */
const MAX_NODES = 3;

/** Keeps the rows of the nodes that were open last, for users who go back and forth between them. */
export function recentRows() {
  const byNode = new Map<string, readonly ResultsGridRow[]>();
  return {
    find: (node: string) => byNode.get(node),
    keep(node: string, rows: readonly ResultsGridRow[]) {
      byNode.delete(node); // makes the node the newest entry of the map
      byNode.set(node, rows);
      const [oldest] = byNode.keys();
      if (byNode.size > MAX_NODES && oldest) byNode.delete(oldest);
    },
    forget: (node: string) => byNode.delete(node),
  };
}
