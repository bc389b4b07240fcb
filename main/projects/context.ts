import type { Push } from '#bridge/objects';
import type { FolderDocument, ProjectDocument, ResultDocument, StoredDocument } from '#bridge/db';
import type { Log } from '../log.ts';
import type { Reading } from '../store/reading.ts';
import type { Selector } from '../store/selector.ts';
import type { Store } from '../store/store.ts';
import type { Transaction } from '../store/transaction.ts';
import type { Workers } from '../work/workers.ts';
import type { ProjectCache } from './cache/project-cache.ts';
import type { ProjectTasks } from './tasks.ts';

/** Says that the documents of a project are being removed. The next start removes those that are left. */
export interface PendingRemoval {
  _id: string;
  _rev: string;
  type: 'removal';
  projectId: string;
}

export type ProjectStoreDocument = StoredDocument | PendingRemoval;
export type ProjectStore = Store<ProjectStoreDocument>;
export type ProjectReading = Reading<ProjectStoreDocument>;
export type ProjectTransaction = Transaction<ProjectStoreDocument>;

/** Everything that operations of the project database need. */
export interface ProjectContext {
  readonly store: ProjectStore;
  readonly cache: ProjectCache;
  readonly workers: Workers<ProjectTasks>;
  /** Threads that only read result files. They are stopped when an import is cancelled, since a read may never end. */
  readonly readers: Workers<ProjectTasks>;
  readonly log: Log;
  readonly push: Push;
  /** Returns the key that opens sealed instrument files. */
  readonly sealKey: () => string | undefined;
}

export const APP_SETTINGS = 'appSettings';

/** The documents that make up a project. */
export type TreeDocument = ProjectDocument | FolderDocument | ResultDocument;

export const isResult = (document: object): document is ResultDocument =>
  'type' in document && document.type === 'result';
export const isNode = (document: object): document is ProjectDocument | FolderDocument =>
  'type' in document && (document.type === 'project' || document.type === 'folder');

export const ancestorsOf = (document: object): readonly string[] =>
  isResult(document) || isNode(document) ? document.ancestors : [];

/** Selects all documents that belong to a project or lie below it. */
export const partsOf = (projectId: string): Selector[] => [{ projectId }, { ancestors: { contains: projectId } }];

/** Returns the fields that place a document in this project or folder. */
export function linksBelow(
  node: ProjectDocument | FolderDocument,
): Pick<TreeDocument, 'projectId' | 'parent' | 'ancestors'> {
  return {
    projectId: node.type === 'project' ? node._id : node.projectId,
    parent: node._id,
    ancestors: [...node.ancestors, node._id],
  };
}
