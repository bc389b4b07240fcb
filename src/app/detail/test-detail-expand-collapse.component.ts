import { Component, computed, inject, signal } from '@angular/core';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { ProjectsService } from '../state/projects.service.ts';
import { SharedService } from '../state/view/shared.service.ts';

/** Selects the previous or next result in the grid, and switches between two sizes of the details. */
@Component({
  selector: 'app-test-detail-expand-collapse',
  imports: [SmallButtonComponent],
  template: `
    <button
      kitIcon="chevron-left"
      i18n-label
      label="Previous"
      [disabled]="!previous()"
      (click)="previousRow()"
    ></button>
    <button
      [kitIcon]="icon() === 'up' ? 'chevrons-up' : 'chevrons-down'"
      i18n-label
      label="Size of the details"
      (click)="toggleExpandIcon()"
    ></button>
    <button kitIcon="chevron-right" i18n-label label="Next" [disabled]="!next()" (click)="nextRow()"></button>
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      gap: var(--lum-1);
    }
  `,
})
export class TestDetailExpandCollapseComponent {
  private readonly projects = inject(ProjectsService);
  private readonly shared = inject(SharedService);

  protected readonly previous = computed(() => this.shared.neighbour(this.projects.selectedRows()[0]?.id, -1));
  protected readonly next = computed(() => this.shared.neighbour(this.projects.selectedRows().at(-1)?.id, 1));
  protected readonly icon = signal(localStorage.getItem('expandIcon') === 'up' ? 'up' : 'down');
  private isLarge = false;

  previousRow() {
    const row = this.previous();
    if (row) this.projects.selectRowById(row.id);
  }
  nextRow() {
    const row = this.next();
    if (row) this.projects.selectRowById(row.id);
  }

  toggleExpandIcon() {
    this.isLarge = !this.isLarge;
    this.shared.gridSize.set(this.isLarge ? 20 : 50);
    this.icon.set(this.isLarge ? 'down' : 'up');
    localStorage.setItem('expandIcon', this.icon());
  }
}
