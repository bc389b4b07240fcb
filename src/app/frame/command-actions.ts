import { cloudActions } from '../cloud/cloud-actions.ts';
import { CommandActions, type Actions } from '../commands/commands.ts';
import { gridActions } from '../grid/grid-actions.ts';
import { importActions } from '../import/import-actions.ts';
import { instrumentActions } from '../instruments/instrument-actions.ts';
import { labelActions } from '../jobs/labels/open-label-list.ts';
import { reportActions } from '../reports/report-actions.ts';
import { hollowCoreActions } from '../results/hollow-core/hollow-core-actions.ts';
import { resultActions } from '../results/result-actions.ts';
import { settingsActions } from '../settings/settings-actions.ts';
import { projectActions } from '../workspace/project-actions.ts';
import { helpActions } from './documents/help-actions.ts';

/** Returns the actions of all features. Because of the type, the compiler finds a command without an action. */
const commandActions = (): Actions => ({
  ...resultActions(),
  ...helpActions(),
  ...importActions(),
  ...instrumentActions(),
  ...projectActions(),
  ...cloudActions(),
  ...hollowCoreActions(),
  ...labelActions(),
  ...gridActions(),
  ...settingsActions(),
  ...reportActions(),
});

export const provideCommandActions = { provide: CommandActions, useFactory: commandActions };
