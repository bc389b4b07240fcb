import { APP_BASE_HREF } from '@angular/common';
import { LOCALE_ID } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { GRID_WORDS } from '#kit/grid/grid-words';
import { AppComponent } from './app.component.ts';
import { frameProviders } from './frame/providers.ts';
import { LOADED_SETTINGS } from './state/global-settings.service.ts';
import { preloadOtdrView } from './measurements/views.ts';
import type { Language } from './state/language/load-language.ts';
import type { ApplicationSettings } from './state/settings/application-settings.ts';

export async function start(settings: ApplicationSettings, { localeId, gridWords }: Language) {
  await bootstrapApplication(AppComponent, {
    providers: [
      frameProviders,
      { provide: LOADED_SETTINGS, useValue: settings },
      { provide: APP_BASE_HREF, useValue: '/' }, // the security policy of our pages forbids a `base` element
      { provide: LOCALE_ID, useValue: localeId },
      { provide: GRID_WORDS, useValue: gridWords },
    ],
  });
  requestIdleCallback(() => void preloadOtdrView());
}
