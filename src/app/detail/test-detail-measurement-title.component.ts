import { Component, computed, inject, input } from '@angular/core';
import type { CDM } from '#cdm';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { StatusComponent } from '#kit/status/status.component';
import { SharedService } from '../state/view/shared.service.ts';
import { resultTitle } from './result-facts.ts';

/** The first line of the details, with the title, the verdict and the button that maximises the details. */
@Component({
  selector: 'app-test-detail-meas-title',
  imports: [SmallButtonComponent, StatusComponent],
  template: `
    <h2 [title]="title()?.label ?? ''"><ng-content />{{ title()?.label }}</h2>
    @if (title()?.status ?? verdict(); as status) {
      <kit-status [status]="status" />
    }
    <button
      [kitIcon]="shared.isExpanded() ? 'minimize-2' : 'maximize-2'"
      [label]="buttonLabel()"
      (click)="shared.isExpanded.set(!shared.isExpanded())"
    ></button>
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
    /* wide details have a single line: the title, the facts about the result, then the verdict */
    @container details (width > 850px) {
      :host {
        display: contents;
      }
      h2 {
        flex: none;
        max-width: 40%;
      }
      kit-status,
      button {
        order: 1;
      }
      button {
        margin-left: auto;
      }
    }
  `,
})
export class TestDetailMeasurementTitleComponent {
  readonly detailData = input<CDM>();
  /** The verdict that the grid shows. */
  readonly rowStatus = input<string>();
  /** The verdict of several results together. */
  readonly verdict = input<string>();

  protected readonly shared = inject(SharedService);
  protected readonly title = computed(() => {
    const cdm = this.detailData();
    return cdm && resultTitle(cdm, this.rowStatus());
  });
  protected readonly buttonLabel = computed(() =>
    this.shared.isExpanded() ? $localize`Restore the layout` : $localize`Maximize the details`,
  );
}
