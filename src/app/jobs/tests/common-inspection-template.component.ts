import { Component, input, output, signal } from '@angular/core';
import { IconComponent } from '#kit/icon/icon.component';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { TestConfigurationComponent } from '../../configuration/test-configuration.component.ts';
import type { ShownTest } from './read-tests.ts';

/** What a test of a job or template measures, where, and with which instruments. */
@Component({
  selector: 'app-common-inspection-template',
  imports: [IconComponent, SmallButtonComponent, TestConfigurationComponent],
  templateUrl: './common-inspection-template.component.html',
  styleUrl: './common-inspection-template.component.scss',
})
export class CommonInspectionTemplateComponent {
  readonly test = input.required<ShownTest | undefined>();
  /** The user wants to change the places to test. */
  readonly editClick = output();
  /** It takes a while to build, so it waits until somebody looks. */
  protected readonly showsConfiguration = signal(false);

  protected edit({ detail: clickCount }: MouseEvent) {
    if (clickCount <= 1) this.editClick.emit(); // a double click would open two dialogs
  }
}
