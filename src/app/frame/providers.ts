import { provideAppInitializer, provideBrowserGlobalErrorListeners } from '@angular/core';
import { MAT_BUTTON_CONFIG } from '@angular/material/button';
import { MATERIAL_ANIMATIONS } from '@angular/material/core';
import { MAT_DIALOG_DEFAULT_OPTIONS, MatDialogConfig } from '@angular/material/dialog';
import { MAT_TOOLTIP_DEFAULT_OPTIONS } from '@angular/material/tooltip';
import { provideRouter, withComponentInputBinding } from '@angular/router';
import { provideCommandActions } from './command-actions.ts';
import { provideErrorHandler } from './error-handler.ts';
import { showHostDialogs } from './host-dialogs/show-host-dialogs.ts';
import { renderAfterInput } from './render-after-input.ts';
import { routes } from './routes.ts';

/**
 * What every screen takes for granted. Form fields and tabs are told in their templates how they look, with
 * `appearance="outline"` and `[mat-stretch-tabs]="false"`: options for them here would load both before the first screen.
 */
export const frameProviders = [
  provideBrowserGlobalErrorListeners(),
  provideErrorHandler,
  provideCommandActions,
  provideAppInitializer(showHostDialogs),
  provideAppInitializer(renderAfterInput),
  provideRouter(routes, withComponentInputBinding()),
  { provide: MAT_BUTTON_CONFIG, useValue: { disabledInteractive: true } }, // window manners keep clicks from them
  { provide: MATERIAL_ANIMATIONS, useValue: { animationsDisabled: true } }, // a menu that unfolds ignores quick clicks
  {
    provide: MAT_TOOLTIP_DEFAULT_OPTIONS,
    useValue: {
      showDelay: 500,
      hideDelay: 0,
      touchendHideDelay: 1500,
      disableTooltipInteractivity: true, // else it stays under the mouse, over the row or button below
    },
  },
  {
    provide: MAT_DIALOG_DEFAULT_OPTIONS,
    useValue: {
      ...new MatDialogConfig(),
      position: { top: '8vh' }, // below the top edge, so that what a dialog acts on stays in view
      maxWidth: '94vw',
      maxHeight: '84vh',
      closeOnNavigation: false, // Alt+← leaves the page below, not what is typed or runs above it
      // until a dialog has the focus, keys still go to what had it before
      delayFocusTrap: false,
    },
  },
];
