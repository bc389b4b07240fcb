export interface TreeItem {
  readonly id: string;
  readonly name: string;
  readonly children: readonly TreeItem[];
}

export interface TreeRow<Item extends TreeItem> {
  item: Item;
  /** 0 at the top. */
  level: number;
  isOpen: boolean;
}

/** Returns the visible rows: those of items whose parents are all open. */
export function treeRows<Item extends TreeItem>(
  items: readonly Item[],
  open: ReadonlySet<string>,
  level = 0,
): TreeRow<Item>[] {
  return items.flatMap((item) => {
    const isOpen = open.has(item.id);
    const below = isOpen ? treeRows(item.children as readonly Item[], open, level + 1) : [];
    return [{ item, level, isOpen }, ...below];
  });
}

/** Returns the ids of items and of everything below them. */
export const idsBelow = (items: readonly TreeItem[]): string[] =>
  items.flatMap(({ id, children }) => [id, ...idsBelow(children)]);

/** Returns the row of an item. If the item is hidden, returns the row of the closed item that contains it. */
export const rowOf = <Item extends TreeItem>(
  rows: readonly TreeRow<Item>[],
  id: string | undefined,
): TreeRow<Item> | undefined => rows.findLast(({ item }) => idsBelow([item]).some((below) => below === id));

/** Returns the open items after this one was opened or closed. */
export function toggled(open: ReadonlySet<string>, id: string): ReadonlySet<string> {
  const changed = new Set(open);
  if (!changed.delete(id)) changed.add(id);
  return changed;
}

/** Returns what a key does in a row: it moves to another row, or opens or closes this one. */
export function treeKey<Item extends TreeItem>(
  key: string,
  rows: readonly TreeRow<Item>[],
  index: number,
): { goTo: number } | 'toggle' | undefined {
  const row = rows[index];
  if (!row) return undefined;
  const goTo = (target: number) => ({ goTo: Math.max(0, Math.min(rows.length - 1, target)) });
  switch (key) {
    case 'ArrowDown':
      return goTo(index + 1);
    case 'ArrowUp':
      return goTo(index - 1);
    case 'Home':
      return goTo(0);
    case 'End':
      return goTo(rows.length - 1);
    case 'ArrowRight':
      if (!row.item.children.length) return undefined;
      return row.isOpen ? goTo(index + 1) : 'toggle';
    case 'ArrowLeft':
      if (row.isOpen && row.item.children.length) return 'toggle';
      return goTo(rows.findLastIndex(({ level }, above) => above < index && level < row.level));
    default:
      return undefined;
  }
}
