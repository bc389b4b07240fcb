import type { AppSettings, ProjectDatabase } from '#bridge/db';
import { readSettings } from './application-settings.ts';
import { loadSettings } from './load-settings.ts';

it('stores the default settings only when the store has none', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const answers: [ProjectDatabase['getAppSettings'], number][] = [
    [async () => ({ error: true, status: 404, message: 'missing' }), 1],
    [async () => ({ error: true, status: 500, message: 'disk' }), 0],
    [() => Promise.reject(new Error('No answer')), 0],
    [async () => ({ _id: 'appSettings', _rev: '1', language: 'French' }), 0],
  ];
  for (const [getAppSettings, writes] of answers) {
    const written: AppSettings[] = [];
    const setAppSettings: ProjectDatabase['setAppSettings'] = async (settings) => {
      written.push(settings);
      return { ok: true, id: 'appSettings', rev: '1' };
    };
    const { language, defaultDistanceUnits } = await loadSettings({ getAppSettings, setAppSettings });
    expect(written.length).toBe(writes);
    expect([language, defaultDistanceUnits]).toEqual([language === 'fr' ? 'fr' : 'en', 'km']);
  }
});

it('understands the words of older versions', () => {
  expect(readSettings({ language: 'Italian', distanceUnits: 'Meters', opticalLevelUnits: 'Watts' })).toMatchObject({
    language: 'it',
    defaultDistanceUnits: 'meter',
    defaultLevelUnits: 'Watts',
    autoUpdateEnabled: true,
    projectProfiles: [],
  });
});
