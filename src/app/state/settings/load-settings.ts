import { isRefused, type AppSettings, type ProjectDatabase } from '#bridge/db';
import { firstRunSettings, readSettings, type ApplicationSettings } from './application-settings.ts';

/** While the user is signed in to the cloud, the instance of that login counts. */
export const settingsInUse = (stored: AppSettings): ApplicationSettings =>
  readSettings({ ...stored, nbUrl: stored.nbAccess?.host || stored.nbUrl || '' });

/**
 * The stored settings. Only when the store says that there are none are the first ones written: after any other
 * failure the user's own may still be there, so the defaults serve without touching them.
 */
export async function loadSettings(
  database: Pick<ProjectDatabase, 'getAppSettings' | 'setAppSettings'>,
): Promise<ApplicationSettings> {
  try {
    const stored = await database.getAppSettings();
    if (!isRefused(stored)) return settingsInUse(stored);
    // Nobody waits for this: should it fail, the next start writes them.
    if (stored.status === 404) database.setAppSettings(firstRunSettings).catch(console.error);
  } catch (error) {
    console.error('The settings could not be read:', error);
  }
  return readSettings(firstRunSettings);
}
