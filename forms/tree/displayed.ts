import type { DynamicPropertyInternal } from './property.ts';

/**
 * Returns the properties that get a row, in their order. The schema may name those to show or to hide, and the host may
 * hide more.
 */
export function displayedProperties(parent: DynamicPropertyInternal, properties: readonly DynamicPropertyInternal[]) {
  const { uiShow = [], uiHide = [] } = parent.extensions();
  const { isHidden } = parent.options.propertyHooks ?? {};
  const orderOf = (property: DynamicPropertyInternal) => uiShow.indexOf(String(property.key()));
  return properties
    .filter((property) => !uiShow.length || orderOf(property) >= 0)
    .filter((property) => !uiHide.includes(String(property.key())))
    .filter((property) => isHidden?.(property.schema(), property.keyPath(), parent.options.context) !== true)
    .sort((one, other) => orderOf(one) - orderOf(other));
}

/** True for the listed paths, their parents and everything inside them. Without a list, true for all paths. */
export const isIncluded = (path: string, listed: readonly string[] | undefined): boolean =>
  !listed || listed.some((other) => `${other}.`.startsWith(`${path}.`) || `${path}.`.startsWith(`${other}.`));
