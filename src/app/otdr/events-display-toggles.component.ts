import { Component, input, output } from '@angular/core';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';

/** Switches that show or hide the cumulative loss and the fibre sections in the event tables. */
@Component({
  selector: 'app-events-display-toggles',
  imports: [MatSlideToggleModule],
  template: `
    <mat-slide-toggle
      hideIcon
      title="Show/hide the Cumulative Loss row"
      i18n-title
      aria-label="Show/hide the Cumulative Loss row"
      i18n-aria-label
      [checked]="showCumulativeLoss()"
      (change)="showCumulativeLossChange.emit($event.checked)"
      ><ng-container i18n>Cumulative Loss</ng-container></mat-slide-toggle
    >
    @if (hasHcfSpan()) {
      <mat-slide-toggle
        hideIcon
        title="Label HCF Section/Splice events distinctly"
        i18n-title
        aria-label="Label HCF Section/Splice events distinctly"
        i18n-aria-label
        [checked]="showFiberSections()"
        (change)="showFiberSectionsChange.emit($event.checked)"
        ><ng-container i18n>Fiber Sections</ng-container></mat-slide-toggle
      >
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--lum-3);
    }
  `,
})
export class EventsDisplayTogglesComponent {
  readonly showCumulativeLoss = input(false);
  readonly showFiberSections = input(false);
  /** Whether the link has hollow-core fibre. Without it there are no fibre sections to show. */
  readonly hasHcfSpan = input(false);
  readonly showCumulativeLossChange = output<boolean>();
  readonly showFiberSectionsChange = output<boolean>();
}
