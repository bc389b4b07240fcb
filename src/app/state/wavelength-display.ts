import type { WavelengthDisplaySettings } from '#cdm';
import type { ProjectTreeNode } from '#bridge/db';
import type { ProjectsService } from './projects.service.ts';

/** Saves what the user chooses once he pauses, to the project in which he chose it. One for each view. */
export class WavelengthDisplaySettingsPersister {
  private readonly projects: Pick<ProjectsService, 'getActiveProject' | 'saveProjectSettings'>;
  private readonly debounceMs: number;
  private pending?: { project: ProjectTreeNode | undefined; settings: WavelengthDisplaySettings };
  private timer?: ReturnType<typeof setTimeout>;

  constructor(projects: WavelengthDisplaySettingsPersister['projects'], debounceMs = 400) {
    this.projects = projects;
    this.debounceMs = debounceMs;
  }

  schedule(settings: WavelengthDisplaySettings) {
    clearTimeout(this.timer);
    this.pending = { project: this.projects.getActiveProject(), settings };
    this.timer = setTimeout(() => this.flushPending(), this.debounceMs);
  }

  /** Before another result is shown, which reads the settings again. */
  flushPending() {
    clearTimeout(this.timer);
    const { project, settings } = this.pending ?? {};
    this.pending = undefined;
    if (settings) void this.projects.saveProjectSettings(project, { settings });
  }

  destroy() {
    this.flushPending();
  }
}
