import type { CommandId } from './command-table.ts';

/** A command, or one with arguments and a label for them. */
export type MenuEntry = CommandId | { id: CommandId; label: string; args: readonly unknown[] };

export interface Menu {
  label: string;
  /** Groups of entries, with a line between them. */
  groups: readonly (readonly MenuEntry[])[];
}

export const projectMenu: Menu = {
  label: $localize`Project`,
  groups: [
    [
      'project-new',
      'project-clone',
      'project-rename',
      'project-column-manager',
      'project-report-info',
      'project-settings',
    ],
    ['project-import', 'project-export'],
    ['project-archive', 'project-delete'],
  ],
};

export const resultsMenu: Menu = {
  label: $localize`Test Results`,
  groups: [
    ['test-import-file', 'test-import-device', 'test-import-nimbrel'],
    ['test-merge-tier1mpo', 'test-merge-hcf', 'test-merge-hcf-bulk'],
    ['test-edit-label', 'test-edit-tech-id', 'test-edit-site', 'test-move-results', 'test-delete-rows'],
    ['test-export-file', 'test-reparse'],
  ],
};
/** The results menu has this group only when the user setting `exportBinaries` is on. */
export const sourceFilesGroup: Menu['groups'][number] = ['test-export-binaries'];

/** The menu bar fills in the reports of the catalogue. */
export const reportsMenu: Menu = { label: $localize`Reports`, groups: [] };

export const utilitiesMenu: Menu = {
  label: $localize`Utilities`,
  groups: [['utility-label-list', 'utility-configuration', 'utility-firmware']],
};

export const settingsMenu: Menu = {
  label: $localize`Settings`,
  groups: [['settings-global', 'settings-profiles', 'settings-nimbrel']],
};

export const helpMenu: Menu = {
  label: $localize`Help`,
  groups: [
    ['help-help', 'help-guide', 'help-release-notes'],
    ['help-download-logs', 'help-about'],
  ],
};

export const toolbar = {
  project: ['project-new', 'project-rename', 'project-clone', 'project-import', 'project-export'],
  results: ['test-import-device', 'test-import-nimbrel', 'test-import-file'],
} as const satisfies Record<string, readonly CommandId[]>;
