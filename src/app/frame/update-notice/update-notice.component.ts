import { Component, DestroyRef, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ApiBridgeService, listen } from '../../state/bridge.ts';
import { RunningWork } from '../../state/running-work.service.ts';
import { applyNotice, noNotice } from './apply-notice.ts';

const HIDE_LATEST_VERSION_MS = 4000;

/** Tells the user about new versions, and lets them install these. */
@Component({
  selector: 'app-update-notice',
  imports: [MatButtonModule],
  template: `
    @if (notice().isShown) {
      <p>{{ notice().message }}</p>
      <div>
        <button matButton type="button" (click)="hide()">
          @if (notice().canInstall) {
            <ng-container i18n>No</ng-container>
          } @else {
            <ng-container i18n>Close</ng-container>
          }
        </button>
        @if (notice().canInstall) {
          <button matButton="filled" type="button" (click)="install()" i18n>Yes, Install</button>
        }
        @if (notice().canRestart) {
          <button matButton="filled" type="button" id="restart-button" (click)="restart()" i18n>Restart</button>
        }
      </div>
    }
  `,
  host: { role: 'status', '[class.shown]': 'notice().isShown' },
  styles: `
    :host(.shown) {
      position: fixed;
      left: var(--lum-4);
      bottom: calc(var(--app-footer-height) + var(--lum-4));
      z-index: 100;
      max-width: 360px;
      padding: var(--lum-3) var(--lum-4);
      border-radius: 6px;
      background: var(--lum-raised);
      box-shadow: var(--lum-shadow);
    }
    p {
      margin: 0 0 var(--lum-2);
    }
    div {
      display: flex;
      justify-content: flex-end;
      gap: var(--lum-2);
    }
  `,
})
export class UpdateNoticeComponent {
  private readonly api = inject(ApiBridgeService);
  private readonly running = inject(RunningWork);
  protected readonly notice = signal(noNotice);

  constructor() {
    const stop = listen('updateEvent', (event) => {
      this.notice.update((notice) => applyNotice(notice, event));
      if (event.kind === 'not-available') setTimeout(() => this.hide(), HIDE_LATEST_VERSION_MS);
    });
    inject(DestroyRef).onDestroy(stop);
  }

  protected hide() {
    this.notice.update(({ message }) => ({ ...noNotice, message }));
  }
  protected async install() {
    this.notice.update((notice) => ({ ...notice, canInstall: false, message: $localize`Downloading update...` }));
    try {
      await this.api.triggerUpdate();
    } catch {
      // The host has logged the reason.
      const message = $localize`The update could not be downloaded. Would you like to try again?`;
      this.notice.set({ ...noNotice, isShown: true, canInstall: true, message });
    }
  }
  protected restart() {
    this.running.endProgram(async () => {
      this.notice.update((notice) => ({ ...notice, isShown: false }));
      await this.api.restartApp();
    });
  }
}
