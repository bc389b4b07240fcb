import { inject, InjectionToken } from '@angular/core';
import { ProjectsService } from '../../state/projects.service.ts';
import { commandActions } from './command-actions.ts';
import { commandTable, type CommandId, type Need } from './command-table.ts';
import { isReady } from './coming-commands.ts';

const missing: Readonly<Record<Need, string>> = {
  selection: $localize`Select at least one result first`,
  otherProject: $localize`At least one project must remain`,
};

function commands() {
  const { getTree, selectedRows } = inject(ProjectsService);
  const actions = commandActions();
  const isMet: Readonly<Record<Need, () => boolean>> = {
    selection: () => selectedRows().length > 0,
    otherProject: () => getTree().length > 1,
  };

  /** What a tooltip says about a command that can't run now. */
  function whyDisabled(id: CommandId): string | undefined {
    if (!isReady(id)) return $localize`Not available yet`;
    const { needs } = commandTable[id];
    return needs && !isMet[needs]() ? missing[needs] : undefined;
  }

  return {
    whyDisabled,
    /** Does nothing while the command is disabled, whoever asks. */
    run: (id: CommandId, ...args: readonly unknown[]) => {
      if (isReady(id) && whyDisabled(id) === undefined) void actions[id](...args);
    },
  };
}

/** Menus, toolbar, context menus and the system's own menu all run their commands here. */
export const Commands = new InjectionToken('Commands', { factory: commands });
