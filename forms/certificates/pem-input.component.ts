import { Component, computed, input, output } from '@angular/core';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { certificateImport } from './import-certificate.ts';
import { keyKinds } from './pem-blocks.ts';
import { PEMInfoComponent } from './pem-info.component.ts';

/**
 * Imports a certificate or a private key from a file. If the form has a property for the key of a certificate, both are
 * imported together.
 */
@Component({
  selector: 'orvenna-dynamic-pem-input',
  imports: [PEMInfoComponent],
  template: `
    @if (isKey()) {
      <span>{{ kinds() }}</span>
    }
    <orvenna-pem-info [pem]="isKey() ? '' : text()">
      @if (!disabled()) {
        <button type="button" i18n (click)="upload()">Upload</button>
      }
    </orvenna-pem-info>
  `,
  styles: `
    :host {
      flex: 1;
      min-width: 0;
    }
    span {
      white-space: pre-line;
    }
  `,
})
export class PEMInputComponent {
  readonly prop = input.required<DynamicPropertyInternal>();
  readonly disabled = input(false);
  /** Emits when the user has imported a new value. */
  readonly imported = output<void>();

  protected readonly isKey = computed(() => this.prop().control() === 'pemkey');
  protected readonly text = computed(() => String(this.prop().value() ?? ''));
  protected readonly kinds = computed(() => keyKinds(this.text()).join('\n'));
  private readonly import = certificateImport();

  protected async upload() {
    const property = this.prop();
    const isKey = this.isKey();
    const keyProperty = property.privateKey();
    const content = isKey ? 'key' : 'certificate';
    const imported = await this.import(keyProperty ? 'both' : content);
    if (!imported) return;
    keyProperty?.setValue(imported.key);
    property.setValue(imported[content]);
    this.imported.emit();
  }
}
