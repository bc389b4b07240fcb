import { Component, computed, inject, input } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import type { CDM } from '#cdm';
import { IconComponent } from '#kit/icon/icon.component';
import { StatusComponent } from '#kit/status/status.component';
import { SharedService } from '../state/shared.service.ts';
import { resultTitle } from './result-title.ts';

/** The first line of the details: what is shown, its verdict, and the button that gives the details all the room. */
@Component({
  selector: 'app-test-detail-meas-title',
  imports: [IconComponent, MatTooltip, StatusComponent],
  template: `
    <h2><ng-content />{{ title()?.label }}</h2>
    @if (title(); as title) {
      <kit-status [status]="title.status" />
    }
    <button
      type="button"
      [attr.aria-label]="action()"
      [matTooltip]="action()"
      (click)="shared.isExpanded.set(!shared.isExpanded())"
    >
      <orvenna-icon [icon]="shared.isExpanded() ? 'minimize-2' : 'maximize-2'" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--lum-2);
    }
    h2 {
      flex: 1;
      margin: 0;
      overflow: hidden;
      font: var(--lum-title);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    button {
      width: 26px;
      height: var(--lum-button);
      padding: 0;
      border: 0;
      border-radius: var(--lum-radius);
      background: none;
      color: inherit;
      cursor: pointer;
    }
    button:hover {
      background: var(--lum-hover);
    }
  `,
})
export class TestDetailMeasurementTitleComponent {
  readonly detailData = input<CDM>();
  /** The verdict that the grid shows. */
  readonly rowStatus = input<string>();

  protected readonly shared = inject(SharedService);
  protected readonly title = computed(() => {
    const cdm = this.detailData();
    return cdm && resultTitle(cdm, this.rowStatus());
  });
  protected readonly action = computed(() =>
    this.shared.isExpanded() ? $localize`Restore the layout` : $localize`Maximize the details`,
  );
}
