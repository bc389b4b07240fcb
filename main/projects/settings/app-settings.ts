import type { AppSettings, AppSettingsDocument, ErrorRecord, WriteReply } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { APP_SETTINGS, type ProjectContext, type ProjectTransaction } from '../context.ts';
import { defaultAppSettings } from './default-settings.ts';
import { openAccess, sealAccess } from './cloud-access.ts';

/** Creates the settings, and leaves those alone that are there. */
export const createConfigDocument = (transaction: ProjectTransaction): WriteReply =>
  transaction.put({ _id: APP_SETTINGS, ...defaultAppSettings });

export const getAppSettings = ({ store, secrets }: ProjectContext) =>
  async function (): Promise<AppSettingsDocument | ErrorRecord> {
    const settings = await store.get<AppSettingsDocument>(APP_SETTINGS);
    return isRefused(settings) ? settings : openAccess(settings, secrets);
  };

/** Keys that aren't given keep their values, those given are replaced whole. */
export const setAppSettings = ({ store, secrets, log }: ProjectContext) =>
  async function (settings: AppSettings): Promise<WriteReply> {
    const given = sealAccess(settings, secrets);
    const reply = await store.write((transaction) => {
      const stored = transaction.get<AppSettingsDocument>(APP_SETTINGS);
      const kept = isRefused(stored) ? {} : stored;
      const { _rev } = isRefused(stored) ? {} : stored;
      return transaction.put({ ...kept, ...given, _id: APP_SETTINGS, _rev, id: APP_SETTINGS });
    });
    if (isRefused(reply)) log.error('Received Error setAppSettings:', reply);
    else log.info('setAppSettings saved successfully', reply);
    return reply;
  };
