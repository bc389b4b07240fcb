import type { ReadyCommandId } from './coming-commands.ts';
import { helpActions } from './help-actions.ts';
import { resultActions } from '../result-commands/result-actions.ts';
import { importActions } from '../../import/import-actions.ts';
import { projectActions } from '../../workspace/project-actions.ts';

type Action = (...args: readonly unknown[]) => void | Promise<void>;

export const commandActions = (): Record<ReadyCommandId, Action> => ({
  ...resultActions(),
  ...helpActions(),
  ...importActions(),
  ...projectActions(),
});
