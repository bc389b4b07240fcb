import { Component, inject } from '@angular/core';
import { EditMenuComponent } from './frame/edit-menu.component.ts';
import { LoaderBackdropComponent } from './frame/loader-backdrop.component.ts';
import { AppMainComponent } from './frame/main/app-main.component.ts';
import { UpdateNoticeComponent } from './frame/update-notice/update-notice.component.ts';
import { JumboReportProgressComponent } from './reports/progress/jumbo-report-progress.component.ts';
import { DarkModeService } from './state/dark-mode.service.ts';
import { InstrumentsService } from './state/instruments.service.ts';
import { LoaderService } from './state/loader.service.ts';

/** The root of every window: the frame with its page, and everything that is drawn above them. */
@Component({
  selector: 'app-root',
  imports: [
    AppMainComponent,
    EditMenuComponent,
    JumboReportProgressComponent,
    LoaderBackdropComponent,
    UpdateNoticeComponent,
  ],
  template: `
    <app-main />
    <app-update-notice />
    <app-edit-menu />
    <app-loader-backdrop [visible]="loader.loading()" />
    <app-jumbo-report-progress />
  `,
})
export class AppComponent {
  protected readonly loader = inject(LoaderService);

  constructor() {
    void inject(InstrumentsService).checkInstrumentState();
    inject(DarkModeService); // the service applies the theme as soon as it exists
  }
}
