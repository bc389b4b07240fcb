import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { IconComponent } from '../icon/icon.component.ts';
import { visibleMenuItems, type AppMenuItem } from './app-menu-item.ts';

/** The navigation drawer of the frame, with the content of the element beside it. */
@Component({
  selector: 'orvenna-app-menu',
  imports: [IconComponent, RouterLink, RouterLinkActive],
  template: `
    <nav [hidden]="!isOpen()">
      @for (item of visibleMenuItems(); track item) {
        <div class="app-menu-item nowrap" [class.expanded]="item === expandedParentMenu()" routerLinkActive="active">
          <a [routerLink]="item.route" tabindex="0" (click)="onTopLevelClick(item)" (keydown.enter)="onEnter(item)">
            <orvenna-icon class="app-menu-icon" [icon]="item.icon" />
            <span class="app-menu-text">{{ item.text }}</span>
          </a>
          @if (item.subItems) {
            <div class="app-submenu-container">
              <div class="app-submenu">
                @for (subItem of item.subItems; track subItem) {
                  <a class="app-submenu-text" [routerLink]="subItem.route" routerLinkActive="active">{{
                    subItem.text
                  }}</a>
                }
              </div>
            </div>
          }
        </div>
      }
    </nav>
    <ng-content />
  `,
  host: { class: 'app-menu' },
  styleUrl: './app-menu.component.scss',
})
export class OrvennaAppMenuComponent {
  readonly menuItems = input<readonly AppMenuItem[]>([]);
  readonly visibleMenuItems = computed(() => visibleMenuItems(this.menuItems()));
  readonly expandedParentMenu = linkedSignal<readonly AppMenuItem[], AppMenuItem | undefined>({
    source: this.visibleMenuItems,
    computation: () => undefined,
  });
  readonly isOpen = signal(true);

  onTopLevelClick(item: AppMenuItem) {
    this.expandedParentMenu.update((expanded) => (item.subItems?.length && item !== expanded ? item : undefined));
  }
  /** Browsers don't turn Enter into a click on a link without a route. */
  protected onEnter(item: AppMenuItem) {
    if (item.route === undefined) this.onTopLevelClick(item);
  }
  toggleDrawer() {
    this.isOpen.update((open) => !open);
  }
  openDrawer() {
    this.isOpen.set(true);
  }
}
