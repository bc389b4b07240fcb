import { Component, computed, input } from '@angular/core';
import type { CDM } from '#cdm';
import { exactTimeText } from '#kit/dates/time-text';
import { columnsFor } from '#kit/grid/columns-for';
import { TableComponent } from '#kit/grid/table.component';
import { ExactTimePipe } from '../shared/pipes/exact-time.pipe.ts';
import { instrumentBlocks, type InstrumentOption, instrumentOptions } from './instrument-blocks.ts';

const { text } = columnsFor<InstrumentOption>();

/** The instrument that measured a result, with its modules and options. */
@Component({
  selector: 'app-test-detail-instrument',
  imports: [ExactTimePipe, TableComponent],
  template: `
    @for (unit of units(); track $index) {
      <div>
        @for (block of unit; track $index) {
          <section>
            <h3>{{ block.heading }}</h3>
            <dl>
              @for (line of block.lines; track line.label) {
                <dt>{{ line.label }}</dt>
                <dd>{{ line.isDate ? (line.text | exactTime) : line.text }}</dd>
              }
            </dl>
          </section>
        }
      </div>
    }
    @if (options().length) {
      <h3 i18n>Options</h3>
      <kit-table fitRows [rows]="options()" [columns]="columns" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      gap: var(--lum-3) var(--lum-6);
      padding: var(--lum-2) var(--lum-3) var(--lum-3);
      border-bottom: 1px solid var(--lum-line);
    }
    section {
      min-width: 220px;
    }
    h3 {
      margin: 0 0 var(--lum-1);
      font: var(--lum-body);
      font-weight: 600;
    }
    :host > h3 {
      margin: var(--lum-2) var(--lum-3);
    }
    dl {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: 2px var(--lum-3);
      margin: 0;
    }
    dt {
      color: var(--lum-text-2);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class TestInstrumentComponent {
  readonly detailData = input.required<CDM>();
  protected readonly units = computed(() => instrumentBlocks(this.detailData()));
  protected readonly options = computed(() => instrumentOptions(this.detailData()));
  protected readonly columns = [
    text('name', $localize`Name`, { width: 220 }),
    text('description', $localize`Description`, { width: 300 }),
    { ...text('optionLicenseType', $localize`Type`), headerTooltip: $localize`Option License Type` },
    text('expirationDate', $localize`Expiration Date`, {
      format: (value, locale) => exactTimeText(String(value), locale),
    }),
  ];
}
