import { isRefused } from '#bridge/replies';
import { APP_SETTINGS, type ProjectStore } from './context.ts';
import { createConfigDocument } from './settings/app-settings.ts';
import { firstProject } from './settings/default-settings.ts';
import { addProject } from './tree/create-nodes.ts';

/** A new store gets its settings and one empty project. */
export async function prepareFirstStart(store: ProjectStore): Promise<void> {
  await store.write((transaction) => {
    if (isRefused(transaction.get(APP_SETTINGS))) createConfigDocument(transaction);
    if (transaction.count({ type: 'project' }) === 0) addProject(transaction, firstProject.name, firstProject.settings);
  });
}
