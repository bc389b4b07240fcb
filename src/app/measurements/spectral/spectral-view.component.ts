import { Component, input, output } from '@angular/core';
import type { ColDef } from 'ag-grid-community';
import type { ApRow, CdRow, WavelengthDisplaySettings } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import type { attenuationView, dispersionView } from '#readings/measurements/dispersion-views';
import { DisplaySettingsComponent } from '../../shared/display-settings.component.ts';
import { FiberInfoHeaderComponent } from '../fiber-info-header.component.ts';
import { XyLineChartComponent } from './xy-line-chart.component.ts';

/** Shows values over a range of wavelengths as a curve and a table. The project's settings choose the range. */
@Component({
  selector: 'app-spectral-view',
  imports: [DisplaySettingsComponent, FiberInfoHeaderComponent, TableComponent, XyLineChartComponent],
  template: `
    @let shown = view();
    <header>
      <app-fiber-info-header [fiber]="shown.fiber"><ng-content /></app-fiber-info-header>
      <app-display-settings
        [wavelengthRangeKey]="shown.wavelengthRangeKey"
        [wavelengthIncrementNm]="shown.wavelengthIncrementNm"
        [showRangeControl]="shown.showRangeControl"
        [showIncrementControl]="shown.showIncrementControl"
        (wavelengthRangeKeyChange)="choose.emit({ wavelengthRangeKey: $event })"
        (wavelengthIncrementNmChange)="choose.emit({ wavelengthIncrementNm: $event })"
      />
    </header>
    @if (shown.curve.points.length) {
      <app-xy-line-chart class="chart" [curve]="shown.curve" />
    } @else {
      <p class="chart" i18n>No measurements in the selected wavelength range</p>
    }
    <kit-table
      [pageSize]="50"
      [rows]="shown.rows"
      [columns]="columns()"
      i18n-emptyText
      emptyText="Choose another wavelength range."
    />
  `,
  styleUrl: './spectral-view.component.scss',
})
export class SpectralViewComponent<Row extends ApRow | CdRow> {
  readonly view = input.required<
    (ReturnType<typeof attenuationView> | ReturnType<typeof dispersionView>) & { readonly rows: readonly Row[] }
  >();
  readonly columns = input.required<ColDef<Row>[]>();
  /** Emits when the user chooses another range or increment. */
  readonly choose = output<Partial<WavelengthDisplaySettings>>();
}
