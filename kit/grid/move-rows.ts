import type { SuppressKeyboardEventParams } from 'ag-grid-community';

/**
 * Alt with an arrow moves the selected rows by one place, or the focused one if it is not among them, as a drag does.
 * Answers whether it was such a key; `moved` hears of a new order.
 */
export function moveRowsByKey<Row>(
  { event, api, node, column, editing }: SuppressKeyboardEventParams<Row>,
  moved: () => void,
): boolean {
  const isUp = event.key === 'ArrowUp';
  if (editing || !event.altKey || !(isUp || event.key === 'ArrowDown')) return false;
  event.preventDefault();
  const before: (typeof node)[] = [];
  api.forEachNode((each) => before.push(each));
  const isMoving = (each: typeof node) => each === node || (node.isSelected() === true && each.isSelected() === true);
  const after = isUp ? oneUp(before, isMoving) : oneUp(before.toReversed(), isMoving).reverse();
  if (after.every((each, place) => each === before[place])) return true;
  api.setGridOption(
    'rowData',
    after.flatMap(({ data }) => data ?? []),
  );
  api.ensureNodeVisible(node);
  if (node.rowIndex !== null) api.setFocusedCell(node.rowIndex, column);
  moved();
  return true;
}

/** Those at the upper end stay there until the others have come up to them. */
function oneUp<Item>(items: readonly Item[], isMoving: (item: Item) => boolean): Item[] {
  const all = [...items];
  for (const [place, item] of items.entries()) {
    const above = all[place - 1];
    if (above !== undefined && isMoving(item) && !isMoving(above)) [all[place - 1], all[place]] = [item, above];
  }
  return all;
}
