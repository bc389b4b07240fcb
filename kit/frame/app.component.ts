import { BreakpointObserver, Breakpoints } from '@angular/cdk/layout';
import { booleanAttribute, Component, computed, contentChild, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterOutlet } from '@angular/router';
import { IconComponent } from '../icon/icon.component.ts';
import { BusyBarComponent } from '../notice/busy-bar.component.ts';
import { OrvennaAppMenuComponent } from './app-menu.component.ts';
import { AppWaitService } from './app-wait.service.ts';

/** The outermost element of the window: header, page and footer, filled by the elements of `app-contents.ts`. */
@Component({
  selector: 'orvenna-app',
  imports: [BusyBarComponent, IconComponent, RouterOutlet],
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
})
export class OrvennaAppComponent {
  readonly mobileViewEnabled = input(false);
  readonly showAppWaitIndicator = input(false, { transform: booleanAttribute });

  protected readonly wait = inject(AppWaitService);
  private readonly appMenu = contentChild(OrvennaAppMenuComponent, { descendants: true });
  private readonly smallWindow = toSignal(
    inject(BreakpointObserver).observe([Breakpoints.Handset, Breakpoints.Small, Breakpoints.TabletPortrait]),
  );

  protected readonly hasMenuVisible = computed(() => !!this.appMenu()?.visibleMenuItems().length);
  protected readonly menuOpen = computed(() => this.appMenu()?.isOpen());
  protected readonly isMobile = computed(() => this.mobileViewEnabled() && !!this.smallWindow()?.matches);

  toggleMenu() {
    this.appMenu()?.toggleDrawer();
  }
}
