import { Component, computed, input } from '@angular/core';
import { DynamicComponent } from '#forms/dynamic.component';
import { OutlineComponent } from '#forms/outline/outline.component';
import { headingOf } from './sections/fields.ts';
import type { TestConfigSchemaFile } from './sections/schema-file.ts';

/** The settings of a test that a job asks for, in the structure of their schema. */
@Component({
  selector: 'app-config-outline',
  imports: [DynamicComponent, OutlineComponent],
  template: `
    <orvenna-dynamic
      [options]="{
        schema: schema(),
        includePaths: file().includePaths,
        value: { configuration: configuration() },
        propertyTemplate: outline,
      }"
    />
    <ng-template #outline let-root>
      <!-- leaves out the level "Configuration", since that is the heading above this component -->
      @for (setting of root.childProps()[0]?.childProps(); track setting) {
        <orvenna-dynamic-outline readonly [prop]="setting" />
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--lum-2) var(--lum-3);
    }
  `,
})
export class ConfigOutlineComponent {
  readonly file = input.required<TestConfigSchemaFile>();
  readonly configuration = input<unknown>();
  /** The schema with its texts in the user's language. */
  protected readonly schema = computed((): TestConfigSchemaFile['schema'] =>
    JSON.parse(JSON.stringify(this.file().schema), (key, value) => {
      if (key === 'title' && typeof value === 'string') return headingOf('', { title: value });
      return value?.type === 'boolean' ? { ...value, _ext_: { localize: { def: { boolean: yesOrNo } } } } : value;
    }),
  );
}

const yesOrNo = { true: $localize`Yes`, false: $localize`No` };
