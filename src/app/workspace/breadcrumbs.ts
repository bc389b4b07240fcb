import type { ProjectProfile, ProjectTreeNode } from '#bridge/db';

export interface Breadcrumb {
  /** The name of this level of the tree, from the project's profile. */
  alias: string;
  node: ProjectTreeNode;
}

/** Returns the path from the project down to the active node. It is empty without a profile, which names the levels. */
export function breadcrumbs(
  project: ProjectTreeNode | undefined,
  active: ProjectTreeNode | undefined,
  profile: ProjectProfile | undefined,
): Breadcrumb[] {
  if (!project || !active || !profile || profile.name === 'None') return [];
  const path = [project];
  for (const id of [...active.ancestors.slice(1), active.id]) {
    const next = path.at(-1)?.children.find((node) => node.id === id);
    if (next) path.push(next);
  }
  return path.map((node, level) => ({ node, alias: profile.levels[level] || `Level ${level}` }));
}
