import type { DestroyRef } from '@angular/core';
import type { DynamicPropertyAction } from '../tree/options.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';

/**
 * Tells the host that a row was created, and later that it is removed. Returns the host's buttons for the row. Does
 * nothing for the root, which has no row of its own.
 */
export function registerRow(property: DynamicPropertyInternal, lifetime: DestroyRef): readonly DynamicPropertyAction[] {
  const { getPropertyActions, onPropertyAdd, onPropertyRemove } = property.options;
  if (property.isRoot()) return [];
  const actions = getPropertyActions?.(property) ?? [];
  onPropertyAdd?.(property);
  if (actions.length || onPropertyRemove)
    lifetime.onDestroy(() => {
      for (const action of actions) action.onDestroy?.();
      onPropertyRemove?.(property);
    });
  return actions;
}
