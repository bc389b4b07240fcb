import { Component, input } from '@angular/core';
import { ConfigValueComponent } from './config-value.component.ts';
import type { ConfigSection } from './sections/config-sections.ts';

/** Settings that belong together: single values in as many columns as there is room for, then tables. */
@Component({
  selector: 'app-config-section',
  imports: [ConfigValueComponent],
  template: `
    @let shown = section();
    <h3>{{ shown.title }}</h3>
    @if (shown.fields.length) {
      <dl>
        @for (field of shown.fields; track $index) {
          <div>
            @if (field.label) {
              <dt [title]="field.label">{{ field.label }}</dt>
            }
            <dd><app-config-value [value]="field" [label]="field.label" /></dd>
          </div>
        }
      </dl>
    }
    @for (table of shown.tables; track $index) {
      <table>
        <thead>
          <tr>
            <th scope="col">{{ table.label }}</th>
            @for (head of table.heads; track $index) {
              <th scope="col"><app-config-value [value]="head" [label]="table.label" /></th>
            }
          </tr>
        </thead>
        <tbody>
          @for (row of table.rows; track $index) {
            <tr>
              <th scope="row">{{ row.label }}</th>
              @for (value of row.values; track $index) {
                <td><app-config-value [value]="value" [label]="row.label" /></td>
              }
            </tr>
          }
        </tbody>
      </table>
    }
  `,
  styleUrl: './config-section.component.scss',
})
export class ConfigSectionComponent {
  readonly section = input.required<ConfigSection>();
}
