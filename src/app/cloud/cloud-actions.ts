import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import type { ImportPlace } from '#bridge/db';
import { loadEarly } from '#kit/work/load-early';
import type { Action } from '../commands/commands.ts';
import { ProjectsService } from '../state/projects.service.ts';
import { NimbrelApiService } from './nimbrel-api.service.ts';
import { NimbrelService } from './nimbrel.service.ts';

const includeFileExtensions = ['sor', 'json', 'msor', 'rvln'];

export function cloudActions() {
  const { whyMissing } = inject(NimbrelApiService);
  const { importJobDialog } = inject(NimbrelService);
  const { getActiveNode } = inject(ProjectsService);
  const dialogs = inject(MatDialog);
  const load = loadEarly(() => import('./nimbrel-settings.component.ts'));
  const needsCloud = (run: Action): Action => Object.assign(run, { whyDisabled: whyMissing });

  function getPlace(): ImportPlace | undefined {
    const node = getActiveNode();
    return node && { projectId: node.projectId, parentId: node.id };
  }
  return {
    'test-import-nimbrel': needsCloud(() => importJobDialog({ testFileFilters: { includeFileExtensions }, getPlace })),
    'settings-nimbrel': needsCloud(async () => {
      const { NimbrelSettingsComponent } = await load();
      dialogs.open(NimbrelSettingsComponent, { width: '410px' });
    }),
  };
}
