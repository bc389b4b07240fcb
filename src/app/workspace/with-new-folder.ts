import type { ProjectTreeNode } from '#bridge/db';

export const NEW_FOLDER_ID = 'new folder';

/** The tree with a row for the folder that is about to get its name, first below its parent. */
export const withNewFolder = (nodes: readonly ProjectTreeNode[], parentId: string): ProjectTreeNode[] =>
  nodes.map((node) => {
    if (node.id !== parentId) return { ...node, children: withNewFolder(node.children, parentId) };
    return {
      ...node,
      children: [{ ...node, id: NEW_FOLDER_ID, name: '', children: [], numResults: 0 }, ...node.children],
    };
  });
