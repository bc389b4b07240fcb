import type { ProjectProfile, ProjectTreeNode } from '#bridge/db';

export interface Breadcrumb {
  /** What the project's profile calls this level of the tree. */
  alias: string;
  node: ProjectTreeNode;
}

/** The way from the project down to the active node; without a profile that names levels there is none. */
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
