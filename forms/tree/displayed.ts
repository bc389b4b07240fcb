import type { DynamicPropertyInternal } from './property.ts';

/** The properties that get a row, in their order: the schema may name those to show or to hide, and the host may hide more. */
export function displayed(around: DynamicPropertyInternal, properties: readonly DynamicPropertyInternal[]) {
  const { uiShow = [], uiHide = [] } = around.extensions();
  const { isHidden } = around.options.propertyHooks ?? {};
  const place = (property: DynamicPropertyInternal) => uiShow.indexOf(String(property.key()));
  return properties
    .filter((property) => !uiShow.length || place(property) >= 0)
    .filter((property) => !uiHide.includes(String(property.key())))
    .filter((property) => isHidden?.(property.schema(), property.keyPath(), around.options.context) !== true)
    .sort((one, other) => place(one) - place(other));
}

/** Whether a path is listed, leads to a listed one, or lies below one. */
export const isIncluded = (path: string, listed: readonly string[] | undefined): boolean =>
  !listed || listed.some((each) => `${each}.`.startsWith(`${path}.`) || `${path}.`.startsWith(`${each}.`));
