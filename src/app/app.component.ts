import { Component } from '@angular/core';
import { AppMainComponent } from './frame/main/app-main.component.ts';
import { UpdateNoticeComponent } from './frame/update-notice/update-notice.component.ts';

/** The root of every window: the frame with its page, and what lies over the whole window. */
@Component({
  selector: 'app-root',
  imports: [AppMainComponent, UpdateNoticeComponent],
  template: `
    <app-main />
    <app-update-notice />
  `,
})
export class AppComponent {}
