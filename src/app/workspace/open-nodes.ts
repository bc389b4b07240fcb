import { computed, effect, inject, signal, untracked } from '@angular/core';
import type { ProjectTreeNode } from '#bridge/db';
import { idsBelow } from '#kit/tree/tree-rows';
import { ProjectsService } from '../state/projects.service.ts';

/** Which nodes of the tree are open: all of the active project at first, the way to the active node, and new ones. */
export function openNodes() {
  const { getActiveNode, getActiveProject, getTree } = inject(ProjectsService);
  const open = signal<ReadonlySet<string>>(new Set());
  const isOpen = ({ id, children }: ProjectTreeNode): boolean =>
    !children.length || (open().has(id) && children.every(isOpen));
  const isAllOpen = computed(() => getTree().every(isOpen));
  const add = (ids: readonly string[]) => open.update((before) => new Set([...before, ...ids]));
  const openWith = (node: ProjectTreeNode | undefined) => node && add(idsBelow([node]));

  const projectId = computed(() => getActiveProject()?.id);
  effect(() => {
    projectId();
    untracked(() => openWith(getActiveProject()));
  });
  const nodeId = computed(() => getActiveNode()?.id);
  effect(() => {
    nodeId(); // may have been chosen elsewhere
    untracked(() => add(getActiveNode()?.ancestors ?? []));
  });

  let known: ReadonlySet<string> = new Set();
  effect(() => {
    const all = idsBelow(getTree());
    const added = known.size ? all.filter((id) => !known.has(id)) : [];
    known = new Set(all);
    untracked(() => add(added));
  });

  return {
    open,
    isAllOpen,
    /** With everything below it. */
    openWith,
    toggleAll: () => open.set(new Set(isAllOpen() ? [] : idsBelow(getTree()))),
  };
}
