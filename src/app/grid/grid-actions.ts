import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';

export function gridActions() {
  const dialogs = inject(MatDialog);
  return {
    'project-column-manager': async () => {
      const { CustomSideBarComponent } = await import('./column-editor/column-editor.component.ts');
      dialogs.open(CustomSideBarComponent, { width: '500px' });
    },
  };
}
