import { Component, computed, input } from '@angular/core';
import type { AttenuationProfileTest, CDM } from '#cdm';
import { attenuationColumns, attenuationView } from '#readings/measurements/dispersion-views';
import { tableColumns } from '../../shared/reading-columns.ts';
import { SpectralViewComponent } from './spectral-view.component.ts';
import { wavelengthDisplay } from './wavelength-display.ts';

/** Shows the attenuation of a fibre at each wavelength. */
@Component({
  selector: 'app-test-detail-meas-ap',
  imports: [SpectralViewComponent],
  template: `
    <app-spectral-view [view]="view()" [columns]="columns" (choose)="display.schedule($event)">
      <div>
        <b i18n>Acquisition Range</b><span>{{ view().acquisitionRange ?? '--' }}</span>
      </div>
    </app-spectral-view>
  `,
})
export class TestMeasurementApComponent {
  readonly detailData = input.required<CDM<AttenuationProfileTest>>();

  protected readonly display = wavelengthDisplay();
  protected readonly view = computed(() => attenuationView(this.detailData().tests[0], this.display.settings()));
  protected readonly columns = tableColumns(attenuationColumns, {
    wavelengthNm: 124,
    attenuationdBPerKm: 140,
    totalLossdB: 130,
  });
}
