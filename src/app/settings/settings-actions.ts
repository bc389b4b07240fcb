import { inject, type Type } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';

/** Each dialog is loaded when it is first asked for. */
export function settingsActions() {
  const dialogs = inject(MatDialog);
  const open = (load: () => Promise<Type<unknown>>, width: string, data?: unknown) => async () =>
    void dialogs.open(await load(), { width, data });

  return {
    'settings-global': open(
      async () => (await import('./global-settings.component.ts')).GlobalSettingsComponent,
      '420px',
      { id: 'setting' },
    ),
    'settings-profiles': open(
      async () => (await import('./profiles/profile-manager.component.ts')).ProfileManagerComponent,
      '680px',
    ),
    'project-settings': open(
      async () => (await import('./project-settings.component.ts')).SettingsProjectComponent,
      '500px',
    ),
    'project-report-info': open(
      async () => (await import('./report-header/report-header.component.ts')).ReportsInformationsComponent,
      '900px',
    ),
  };
}
