import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { loadEarly } from '#kit/work/load-early';

/** Returns the commands that open the dialogs for settings. */
export function settingsActions() {
  const dialogs = inject(MatDialog);
  const loadGlobalSettings = loadEarly(() => import('./global-settings.component.ts'));
  const loadProfiles = loadEarly(() => import('./profiles/profile-manager.component.ts'));
  const loadProjectSettings = loadEarly(() => import('./project-settings.component.ts'));
  const loadReportHeader = loadEarly(() => import('./report-header/report-header.component.ts'));

  return {
    async 'settings-global'() {
      const { GlobalSettingsComponent } = await loadGlobalSettings();
      dialogs.open(GlobalSettingsComponent, { width: '420px', data: { id: 'setting' } });
    },
    async 'settings-profiles'() {
      const { ProfileManagerComponent } = await loadProfiles();
      dialogs.open(ProfileManagerComponent, { width: '680px' });
    },
    async 'project-settings'() {
      const { SettingsProjectComponent } = await loadProjectSettings();
      dialogs.open(SettingsProjectComponent, { width: '500px' });
    },
    async 'project-report-info'() {
      const { ReportsInformationsComponent } = await loadReportHeader();
      dialogs.open(ReportsInformationsComponent, { width: '900px' });
    },
  };
}
