import type { SuppressKeyboardEventParams } from 'ag-grid-community';

/**
 * Moves rows by one position when the user presses Alt with Up or Down. Returns whether the key was one of these. Moves
 * the selected rows if the focused row is among them, otherwise only the focused row, as dragging does. Calls `onMoved`
 * when the order has changed.
 */
export function moveRowsByKey<Row>(
  { event, api, node, column, editing }: SuppressKeyboardEventParams<Row>,
  onMoved: () => void,
): boolean {
  const isUp = event.key === 'ArrowUp';
  if (editing || !event.altKey || !(isUp || event.key === 'ArrowDown')) return false;
  event.preventDefault();
  const before: (typeof node)[] = [];
  api.forEachNode((row) => before.push(row));
  const isMoving = (row: typeof node) => row === node || (node.isSelected() === true && row.isSelected() === true);
  const after = isUp ? movedUp(before, isMoving) : movedUp(before.toReversed(), isMoving).reverse();
  if (after.every((row, index) => row === before[index])) return true;
  api.setGridOption(
    'rowData',
    after.flatMap(({ data }) => data ?? []),
  );
  api.ensureNodeVisible(node);
  if (node.rowIndex !== null) api.setFocusedCell(node.rowIndex, column);
  onMoved();
  return true;
}

/** Moves items up by one position. Those that are already at the top stay there, and the others close up to them. */
function movedUp<Item>(items: readonly Item[], isMoving: (item: Item) => boolean): Item[] {
  const all = [...items];
  for (const [index, item] of items.entries()) {
    const above = all[index - 1];
    if (above === undefined || !isMoving(item) || isMoving(above)) continue;
    all[index - 1] = item;
    all[index] = above;
  }
  return all;
}
