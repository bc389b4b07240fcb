import { computed, effect, inject, signal, untracked } from '@angular/core';
import type { ProjectTreeNode } from '#bridge/db';
import { idsBelow } from '#kit/tree/tree-rows';
import { ProjectsService } from '../state/projects.service.ts';

/** The open nodes of the tree. New nodes, the active project and the path to the active node open by themselves. */
export function openNodes() {
  const { getActiveNode, getActiveProject, getTree } = inject(ProjectsService);
  const open = signal<ReadonlySet<string>>(new Set());
  const isOpen = ({ id, children }: ProjectTreeNode): boolean =>
    !children.length || (open().has(id) && children.every(isOpen));
  const isAllOpen = computed(() => getTree().every(isOpen));
  const openAlso = (ids: readonly string[]) => open.update((openIds) => new Set([...openIds, ...ids]));
  function openWith(node: ProjectTreeNode | undefined) {
    if (node) openAlso(idsBelow([node]));
  }

  const projectId = computed(() => getActiveProject()?.id);
  effect(() => {
    projectId();
    untracked(() => openWith(getActiveProject()));
  });
  const nodeId = computed(() => getActiveNode()?.id);
  effect(() => {
    nodeId(); // runs also when another part of the program has changed the active node
    untracked(() => openAlso(getActiveNode()?.ancestors ?? []));
  });

  let previousIds: ReadonlySet<string> = new Set();
  effect(() => {
    const ids = idsBelow(getTree());
    const newIds = previousIds.size ? ids.filter((id) => !previousIds.has(id)) : [];
    previousIds = new Set(ids);
    untracked(() => openAlso(newIds));
  });

  return {
    open,
    isAllOpen,
    /** Opens a node and everything below it. */
    openWith,
    toggleAll: () => open.set(new Set(isAllOpen() ? [] : idsBelow(getTree()))),
  };
}
