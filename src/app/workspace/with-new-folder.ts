import type { ProjectTreeNode } from '#bridge/db';

export const NEW_FOLDER_ID = 'new folder';

/** Returns the tree with a row in which the user names a new folder. It is the first one below its parent. */
export const withNewFolder = (nodes: readonly ProjectTreeNode[], parentId: string): ProjectTreeNode[] =>
  nodes.map((node) => {
    if (node.id !== parentId) return { ...node, children: withNewFolder(node.children, parentId) };
    return {
      ...node,
      children: [{ ...node, id: NEW_FOLDER_ID, name: '', children: [], numResults: 0 }, ...node.children],
    };
  });
