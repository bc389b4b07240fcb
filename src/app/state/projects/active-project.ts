import { computed, inject, linkedSignal, signal } from '@angular/core';
import { normalizeDistanceUnits } from '#cdm';
import type { ProjectTreeNode } from '#bridge/db';
import { storedValue } from '#kit/values/stored-value';
import { GlobalSettingsService } from '../global-settings.service.ts';
import type { ProjectTree } from './project-tree.ts';
import { findNode } from './tree-nodes.ts';

type ChosenNode = Pick<ProjectTreeNode, 'id' | 'projectId'>;
const STORAGE_KEY = 'activeNode';

/** The project or folder that is open. The program opens it again at its next start. */
export function activeProject({ getTree }: Pick<ProjectTree, 'getTree'>) {
  const settings = inject(GlobalSettingsService);
  const chosen = signal(storedValue(STORAGE_KEY) as ChosenNode | undefined);

  /**
   * When the chosen folder no longer exists, its project becomes active, or the first project if that is gone too. This
   * replacement stays active, even if renaming moves it to another place in the tree.
   */
  const getActiveNode = linkedSignal<
    { tree: readonly ProjectTreeNode[]; wanted?: ChosenNode },
    ProjectTreeNode | undefined
  >({
    source: () => ({ tree: getTree(), wanted: chosen() }),
    computation: ({ tree, wanted }, previous) =>
      findNode(tree, wanted?.id) ?? findNode(tree, previous?.value?.id) ?? findNode(tree, wanted?.projectId) ?? tree[0],
  }).asReadonly();
  const getActiveProject = computed(() => getTree().find(({ id }) => id === getActiveNode()?.projectId));

  return {
    getActiveNode,
    getActiveProject,
    setActiveNode({ id, projectId }: ChosenNode) {
      chosen.set({ id, projectId });
      localStorage.setItem(STORAGE_KEY, JSON.stringify({ id, projectId }));
    },
    getDistanceUnits: computed(() => normalizeDistanceUnits(getActiveProject()?.settings.distanceUnits)),
    getLevelUnits: computed(() => getActiveProject()?.settings.levelUnits ?? 'dBm'),
    /** The profile has the names for the levels of the tree. */
    getProfile: computed(() => getActiveProject()?.settings.profile ?? settings.getDefaultProjectProfile()),
  };
}
export type ActiveProject = ReturnType<typeof activeProject>;
