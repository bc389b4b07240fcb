import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { loadEarly } from '#kit/work/load-early';

export function gridActions() {
  const dialogs = inject(MatDialog);
  const load = loadEarly(() => import('./column-editor/column-editor.component.ts'));
  return {
    'project-column-manager': async () => {
      const { CustomSideBarComponent } = await load();
      dialogs.open(CustomSideBarComponent, { width: '500px' });
    },
  };
}
