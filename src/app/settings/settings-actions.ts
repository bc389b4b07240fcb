import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';

/** Opens the dialogs for settings. Each is loaded when it is first needed. */
export function settingsActions() {
  const dialogs = inject(MatDialog);
  return {
    async 'settings-global'() {
      const { GlobalSettingsComponent } = await import('./global-settings.component.ts');
      dialogs.open(GlobalSettingsComponent, { width: '420px', data: { id: 'setting' } });
    },
    async 'settings-profiles'() {
      const { ProfileManagerComponent } = await import('./profiles/profile-manager.component.ts');
      dialogs.open(ProfileManagerComponent, { width: '680px' });
    },
    async 'project-settings'() {
      const { SettingsProjectComponent } = await import('./project-settings.component.ts');
      dialogs.open(SettingsProjectComponent, { width: '500px' });
    },
    async 'project-report-info'() {
      const { ReportsInformationsComponent } = await import('./report-header/report-header.component.ts');
      dialogs.open(ReportsInformationsComponent, { width: '900px' });
    },
  };
}
