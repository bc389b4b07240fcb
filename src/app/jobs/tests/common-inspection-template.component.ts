import { Component, input, output, signal } from '@angular/core';
import { IconComponent } from '#kit/icon/icon.component';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { TestConfigurationComponent } from '../../configuration/test-configuration.component.ts';
import type { ShownTest } from './read-tests.ts';

/** The details of a test of a job or template: its configuration, labels and instruments. */
@Component({
  selector: 'app-common-inspection-template',
  imports: [IconComponent, SmallButtonComponent, TestConfigurationComponent],
  templateUrl: './common-inspection-template.component.html',
  styleUrl: './common-inspection-template.component.scss',
})
export class CommonInspectionTemplateComponent {
  readonly test = input.required<ShownTest | undefined>();
  /** Emits when the user wants to edit the labels. */
  readonly editClick = output();
  /** The configuration and thousands of labels take a while to build, so each is built when the user opens it. */
  protected readonly showsConfiguration = signal(false);
  protected readonly showsLabels = signal(false);

  protected edit({ detail: clickCount }: MouseEvent) {
    if (clickCount <= 1) this.editClick.emit(); // a double click would open two dialogs
  }
}
