import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import type { ProjectSettings } from '#bridge/db';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import { SelectComponent } from '#kit/form/select.component';
import type { Submit } from '#kit/form/submit';
import { GlobalSettingsService } from '../state/global-settings.service.ts';
import { ProjectsService } from '../state/projects.service.ts';
import { profileText } from './profiles/profile-name.ts';
import { unitChoices } from './unit-choices.ts';

/** The profile and the units of the active project. */
@Component({
  selector: 'app-settings-project',
  imports: [FormDialogComponent, SelectComponent],
  template: `
    <kit-form-dialog i18n-heading heading="Project Settings" [form]="fields" [submit]="save">
      <kit-select i18n-label label="Project Profile" [field]="fields.profile" [choices]="profiles" first />
      <kit-select i18n-label label="Distance units" [field]="fields.distanceUnits" [choices]="units.distances" />
      <kit-select i18n-label label="Optical power units" [field]="fields.levelUnits" [choices]="units.levels" />
    </kit-form-dialog>
  `,
})
export class SettingsProjectComponent {
  private readonly projects = inject(ProjectsService);
  private readonly global = inject(GlobalSettingsService);
  private readonly project = this.projects.getActiveProject();

  protected readonly units = unitChoices();
  protected readonly profiles = this.global
    .getProjectProfileListData()
    .map(({ name }) => ({ value: name, text: profileText(name) }));

  private readonly stored = {
    profile: this.project?.settings.profile?.name ?? '',
    distanceUnits: this.project?.settings.distanceUnits ?? '',
    levelUnits: this.project?.settings.levelUnits ?? '',
  };
  private readonly chosen = signal<Readonly<Record<keyof typeof this.stored, string>>>(this.stored);
  protected readonly fields = form(this.chosen);

  /** Stores a copy of the chosen profile in the project. If the profile was deleted, the project keeps its old copy. */
  protected readonly save: Submit = async () => {
    const { profile, ...units } = this.chosen();
    const isChanged =
      profile !== this.stored.profile ||
      units.distanceUnits !== this.stored.distanceUnits ||
      units.levelUnits !== this.stored.levelUnits;
    if (!isChanged) return undefined;
    const settings = {
      ...units,
      profile: this.global.getProjectProfileListDataByName(profile) ?? this.project?.settings.profile,
    } as ProjectSettings;
    const reply = await this.projects.saveProjectSettings(this.project, { settings });
    return reply ? undefined : $localize`The change could not be saved.`;
  };
}
