import { Component, inject, signal } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import type { Submit } from '#kit/form/submit';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { toggled } from '#kit/tree/tree-rows';
import type { ColumnChoice } from '#bridge/project-columns';
import { translate } from '../../state/language/translate.ts';
import { ProjectsService } from '../../state/projects.service.ts';

const ALWAYS_SHOWN = 'Timestamp';

/** Asks which columns of the results grid to show, for each test type. */
@Component({
  selector: 'app-custom-side-bar',
  imports: [FormDialogComponent, MatCheckbox, SmallButtonComponent],
  template: `
    <kit-form-dialog i18n-heading heading="Column Editor" [submit]="save">
      <p i18n>Show/Hide Results Columns</p>
      @for (group of groups; track group.key) {
        @let isOpen = open().has(group.key);
        <div class="group">
          <button
            [kitIcon]="isOpen ? 'chevron-down' : 'chevron-right'"
            i18n-label
            label="Toggle {{ group.name }}"
            [attr.aria-expanded]="isOpen"
            (click)="toggle(group.key)"
          ></button>
          <span (click)="toggle(group.key)">{{ group.name }}</span>
        </div>
        @if (isOpen) {
          @for (column of group.columns; track column.name) {
            <mat-checkbox
              [checked]="isShown(column)"
              [disabled]="column.isFixed"
              (change)="choose(column, $event.checked)"
              >{{ column.header }}</mat-checkbox
            >
          }
        }
      }
    </kit-form-dialog>
  `,
  styles: `
    p {
      margin: 0 0 var(--lum-2);
      color: var(--lum-text-2);
    }
    .group {
      display: flex;
      align-items: center;
      gap: var(--lum-1);
      height: var(--lum-row);
      cursor: default;
    }
    mat-checkbox {
      display: block;
      margin-left: 28px;
    }
  `,
})
export class CustomSideBarComponent {
  private readonly projects = inject(ProjectsService);
  private readonly project = this.projects.getActiveProject();
  private readonly chosen = signal<ReadonlyMap<string, ColumnChoice>>(new Map());
  protected readonly open = signal<ReadonlySet<string>>(new Set());

  protected readonly groups = Object.entries(this.projects.getColumnsTable()).map(([key, group]) => {
    const list = group.common ? 'common' : 'measurements';
    const columns = (group[list] ?? []).map(({ name, header, enabled }) => ({
      category: `${key}.${list}`,
      name,
      header: translate(header),
      enabled: enabled !== false,
      isFixed: header === ALWAYS_SHOWN,
    }));
    return { key, name: translate(group.name), columns };
  });

  protected toggle(key: string) {
    this.open.update((open) => toggled(open, key));
  }

  protected readonly isShown = ({ category, name, enabled }: ColumnChoice) =>
    this.chosen().get(`${category}.${name}`)?.enabled ?? enabled;

  protected choose({ category, name }: ColumnChoice, enabled: boolean) {
    this.chosen.update((chosen) => new Map(chosen).set(`${category}.${name}`, { category, name, enabled }));
  }

  protected readonly save: Submit = async () => {
    if (!this.chosen().size) return undefined;
    const reply = await this.projects.showColumns([...this.chosen().values()], this.project);
    return reply ? undefined : $localize`The change could not be saved.`;
  };
}
