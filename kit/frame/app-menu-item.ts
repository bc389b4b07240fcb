import type { IconDescriptor } from '../icon/icon-descriptor.ts';
import type { IconName } from '../icon/icons.ts';

export interface AppSubMenuItem {
  text: string;
  route?: string;
  /** Only false hides the entry. */
  visible?: boolean;
}

/** An entry of the navigation drawer; without a route it only opens and closes its sub-items. */
export interface AppMenuItem extends AppSubMenuItem {
  icon?: IconName | IconDescriptor;
  subItems?: readonly AppSubMenuItem[];
}

const isVisible = (item: AppSubMenuItem) => item.visible !== false;

/** What the drawer shows: an item whose sub-items are all hidden goes too, even with a route of its own. */
export const visibleMenuItems = (items: readonly AppMenuItem[]): AppMenuItem[] =>
  items
    .filter(isVisible)
    .map((item) => (item.subItems ? { ...item, subItems: item.subItems.filter(isVisible) } : item))
    .filter((item) => item.subItems?.length !== 0);
