import { Component, inject, viewChild } from '@angular/core';
import { isRefused } from '#bridge/replies';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import type { Submit } from '#kit/form/submit';
import { GlobalSettingsService } from '../state/global-settings.service.ts';
import { NimbrelLoginComponent } from './nimbrel-login.component.ts';

/** The login to the cloud service as a dialog of its own. */
@Component({
  selector: 'app-nimbrel-settings',
  imports: [FormDialogComponent, NimbrelLoginComponent],
  template: `<kit-form-dialog heading="Nimbrel" [submit]="save"><app-nimbrel-login /></kit-form-dialog>`,
})
export class NimbrelSettingsComponent {
  private readonly settings = inject(GlobalSettingsService);
  private readonly login = viewChild.required(NimbrelLoginComponent);

  protected readonly save: Submit = async () => {
    const reply = await this.settings.updateAppSettings({ nbUrl: this.login().serverUrl() });
    return isRefused(reply) ? reply.message : undefined;
  };
}
