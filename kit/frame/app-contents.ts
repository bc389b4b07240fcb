import { Component, input } from '@angular/core';

/** The title in the frame's header. */
@Component({
  selector: 'orvenna-app-title-content',
  template: '<ng-content />',
  host: { class: 'app-title-content' },
})
export class OrvennaAppTitleContentComponent {}

/** Content of the header, on the left unless `location` is "right". */
@Component({
  selector: 'orvenna-app-header-content',
  template: '<ng-content />',
  host: { class: 'app-header-content' },
})
export class OrvennaAppHeaderContentComponent {
  readonly location = input<'left' | 'right'>('left');
}

/** Content of the footer, on the left unless `location` is "right". */
@Component({
  selector: 'orvenna-app-footer-content',
  template: '<ng-content />',
  host: { class: 'app-footer-content' },
})
export class OrvennaAppFooterContentComponent {
  readonly location = input<'left' | 'right'>('left');
}
