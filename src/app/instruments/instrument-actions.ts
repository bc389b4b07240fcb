import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { loadEarly } from '#kit/work/load-early';
import { InstrumentsService } from '../state/instruments.service.ts';

export function instrumentActions() {
  const dialogs = inject(MatDialog);
  const { supportsFiberProfiles } = inject(InstrumentsService);
  const loadProfiles = loadEarly(() => import('./parex-configuration.component.ts'));
  const loadResults = loadEarly(() => import('./instrument-comms-panel.component.ts'));
  const loadFirmware = loadEarly(() => import('./firmware-manager.component.ts'));

  async function configure() {
    const { ParexConfigurationComponent } = await loadProfiles();
    dialogs.open(ParexConfigurationComponent, { width: '720px' });
  }
  const whyDisabled = () =>
    supportsFiberProfiles() ? undefined : $localize`Attach a probe that has analysis profiles first`;

  return {
    async 'test-import-device'() {
      const { InstrumentCommsPanelComponent } = await loadResults();
      const autoFocus = 'dialog'; // not the first button, since that can be the one that starts an upgrade
      dialogs.open(InstrumentCommsPanelComponent, { width: '950px', maxWidth: '96vw', autoFocus });
    },
    'utility-configuration': Object.assign(configure, { whyDisabled }),
    async 'utility-firmware'() {
      const { FirmwareManagerComponent } = await loadFirmware();
      dialogs.open(FirmwareManagerComponent, { width: '640px' });
    },
  };
}
