import { Component, input } from '@angular/core';
import type { inspectionView } from '#readings/measurements/inspection-view';

/** Shows the settings of the instrument for an inspection. */
@Component({
  selector: 'app-inspection-settings',
  template: `
    <dl class="sunken">
      <div>
        <dt i18n>Analysis Profile</dt>
        <dd>{{ view().profileName || '--' }}</dd>
      </div>
      <div>
        <dt i18n>Optical Setting</dt>
        <dd>{{ view().opticalSettingName || '--' }}</dd>
      </div>
    </dl>
  `,
  styleUrl: '../measurement-view.scss',
})
export class InspectionSettingsComponent {
  readonly view = input.required<Pick<ReturnType<typeof inspectionView>, 'profileName' | 'opticalSettingName'>>();
}
