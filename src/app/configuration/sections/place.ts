import type { ConfigProperty } from './schema-file.ts';

/** Where a value stands in the result document, and what the user may correct there. */
export interface Place {
  readonly path: string;
  /** Paths that are open with all that they hold. */
  readonly editablePaths: readonly string[];
}

export const placeInside = ({ path, editablePaths }: Place, key: string | number): Place => ({
  path: typeof key === 'number' ? `${path}[${key}]` : `${path}.${key}`,
  // such a name would lead elsewhere
  editablePaths: typeof key === 'string' && /[.[\]]/.test(key) ? [] : editablePaths,
});

/** Of a member that may have its value from elsewhere in the document. */
export function placeOf({ key, property }: { key: string; property: ConfigProperty }, parent: Place): Place {
  const place = placeInside(parent, key);
  const { 'x-sourcePath': path, 'x-editableSource': isEditableSource } = property;
  if (!path) return place;
  return { path, editablePaths: isEditableSource && isEditable(place) ? [path] : [] };
}

export const isEditable = ({ path, editablePaths }: Place): boolean =>
  editablePaths.some((start) => path === start || path.startsWith(`${start}.`) || path.startsWith(`${start}[`));
