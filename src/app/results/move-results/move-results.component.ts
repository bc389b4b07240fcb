import { DecimalPipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import type { ResultsGridRow } from '#cdm';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import type { Submit } from '#kit/form/submit';
import { ProjectsTreeComponent } from '../../shared/projects-tree.component.ts';
import { ProjectsService } from '../../state/projects.service.ts';

/** Moves the selected results into the project or folder that the user chooses. */
@Component({
  selector: 'app-move-results',
  imports: [DecimalPipe, FormDialogComponent, ProjectsTreeComponent],
  template: `
    <kit-form-dialog
      i18n-heading
      heading="Move Results"
      i18n-submitText
      submitText="Submit"
      [canSubmit]="destinationId() !== ''"
      [submit]="move"
    >
      @if (ids.length > 1) {
        <p i18n>{{ ids.length | number }} results selected</p>
      }
      <!-- has the focus first, so that a second Enter from the menu doesn't move the results at once -->
      <app-projects-tree dialogOpen cdkFocusInitial (destinationId)="destinationId.set($event)" />
    </kit-form-dialog>
  `,
  styles: `
    p {
      margin: 0 0 var(--lum-2);
    }
    app-projects-tree {
      display: block;
      height: 300px;
      overflow: auto;
      border: 1px solid var(--lum-line);
    }
  `,
})
export class moveFilesDialogComponent {
  protected readonly ids = inject<readonly ResultsGridRow[]>(MAT_DIALOG_DATA).map(({ id }) => id);
  private readonly projects = inject(ProjectsService);
  protected readonly destinationId = signal('');
  protected readonly move: Submit = (watch) => this.projects.moveResults(this.destinationId(), this.ids, watch);
}
