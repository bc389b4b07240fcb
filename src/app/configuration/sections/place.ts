import type { ConfigProperty } from './schema-file.ts';

/** Where a value is in the result document, and what the user may correct there. */
export interface Place {
  readonly path: string;
  /** The user may correct what is at these paths, and all that is inside. */
  readonly editablePaths: readonly string[];
}

export const placeInside = ({ path, editablePaths }: Place, key: string | number): Place => ({
  path: typeof key === 'number' ? `${path}[${key}]` : `${path}.${key}`,
  // a key with a point or bracket would be read as several keys, and the edit would change another value
  editablePaths: typeof key === 'string' && /[.[\]]/.test(key) ? [] : editablePaths,
});

/** Returns the place of a member, whose value may come from elsewhere in the document. */
export function placeOf({ key, property }: { key: string; property: ConfigProperty }, parent: Place): Place {
  const place = placeInside(parent, key);
  const { 'x-sourcePath': path, 'x-editableSource': isEditableSource } = property;
  if (!path) return place;
  return { path, editablePaths: isEditableSource && isEditable(place) ? [path] : [] };
}

export const isEditable = ({ path, editablePaths }: Place): boolean =>
  editablePaths.some((start) => path === start || path.startsWith(`${start}.`) || path.startsWith(`${start}[`));
