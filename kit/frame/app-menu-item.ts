import type { IconDescriptor } from '../icon/icon-descriptor.ts';
import type { IconName } from '../icon/icons.ts';

export interface AppSubMenuItem {
  text: string;
  route?: string;
  /** The entry is hidden only when this is false. */
  visible?: boolean;
}

/** An entry of the navigation drawer. Without a route it only opens and closes its sub-items. */
export interface AppMenuItem extends AppSubMenuItem {
  icon?: IconName | IconDescriptor;
  subItems?: readonly AppSubMenuItem[];
}

const isVisible = (item: AppSubMenuItem) => item.visible !== false;

/**
 * Returns the entries that the drawer shows. An entry whose sub-items are all hidden is left out, even if it has a
 * route.
 */
export const visibleMenuItems = (items: readonly AppMenuItem[]): AppMenuItem[] =>
  items
    .filter(isVisible)
    .map((item) => (item.subItems ? { ...item, subItems: item.subItems.filter(isVisible) } : item))
    .filter((item) => item.subItems?.length !== 0);
