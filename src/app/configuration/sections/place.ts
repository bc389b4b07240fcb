import type { ConfigProperty } from './schema-file.ts';

/** Where a value stands in the result document, and what the user may correct there. */
export interface Place {
  readonly path: string;
  /** Paths that are open with all that they hold. */
  readonly open: readonly string[];
}

export const inside = ({ path, open }: Place, key: string | number): Place => ({
  path: typeof key === 'number' ? `${path}[${key}]` : `${path}.${key}`,
  // such a name would lead elsewhere
  open: typeof key === 'string' && /[.[\]]/.test(key) ? [] : open,
});

/** Of a member that may have its value from elsewhere in the document. */
export function placeOf({ key, property }: { key: string; property: ConfigProperty }, around: Place): Place {
  const place = inside(around, key);
  const { 'x-sourcePath': path, 'x-editableSource': isEditable } = property;
  return path ? { path, open: isEditable && isOpen(place) ? [path] : [] } : place;
}

export const isOpen = ({ path, open }: Place): boolean =>
  open.some((start) => path === start || path.startsWith(`${start}.`) || path.startsWith(`${start}[`));
