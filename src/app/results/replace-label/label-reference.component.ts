import { Component } from '@angular/core';

/** Explains what can be typed into the two fields that replace labels. */
@Component({
  selector: 'app-label-reference',
  template: `
    <h3 i18n>Find</h3>
    <table>
      <tr>
        <th>***</th>
        <td i18n>The whole label is replaced.</td>
      </tr>
      <tr>
        <th>&lt;&lt;&lt;</th>
        <td i18n>The text is put before the label.</td>
      </tr>
      <tr>
        <th>&gt;&gt;&gt;</th>
        <td i18n>The text is put behind the label.</td>
      </tr>
      <tr>
        <th i18n>Any text</th>
        <td i18n>It is replaced wherever a label has it, with the same capitals.</td>
      </tr>
    </table>
    <h3 i18n>Replace with</h3>
    <table>
      <tr>
        <th>###0</th>
        <td i18n>Counts the results from 1: 1, 2, 3 …</td>
      </tr>
      <tr>
        <th>###3</th>
        <td i18n>Counts with three digits: 001, 002, 003 … Any digit can stand there.</td>
      </tr>
    </table>
    <h3 i18n>Examples</h3>
    <table>
      <tr>
        <th i18n>Find</th>
        <th i18n>Replace with</th>
        <th i18n>Labels F12, F13 become</th>
      </tr>
      @for (example of examples; track example) {
        <tr>
          @for (text of example; track $index) {
            <td>{{ text }}</td>
          }
        </tr>
      }
    </table>
  `,
  styles: `
    h3 {
      margin: var(--lum-4) 0 var(--lum-1);
      font: var(--lum-title);
    }
    table {
      width: 100%;
      border-collapse: collapse;
    }
    th,
    td {
      padding: var(--lum-1) var(--lum-3) var(--lum-1) 0;
      border-bottom: 1px solid var(--lum-gridline);
      text-align: left;
      vertical-align: top;
    }
    th {
      min-width: 70px;
      font-weight: 500;
      white-space: nowrap;
    }
  `,
})
export class LabelReferenceComponent {
  protected readonly examples = [
    ['***', 'Ring ###3', 'Ring 001, Ring 002'],
    ['<<<', 'C-204 ', 'C-204 F12, C-204 F13'],
    ['F', 'K', 'K12, K13'],
  ];
}
