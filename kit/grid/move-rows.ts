import type { SuppressKeyboardEventParams } from 'ag-grid-community';

/**
 * Alt with an arrow moves the selected rows by one place, or the focused one if it is not among them, as a drag does.
 * Answers whether it was such a key; `onMoved` hears of a new order.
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

/** Those at the upper end stay there until the others have come up to them. */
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
