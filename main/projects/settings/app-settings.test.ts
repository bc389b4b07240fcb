import assert from 'node:assert/strict';
import { test } from 'node:test';
import { isRefused } from '#bridge/replies';
import { openTestProjects } from '#test/projects';

test('given settings replace stored ones as a whole, and the others stay', async (t) => {
  const { members } = await openTestProjects(t);
  await members.setAppSettings({ language: 'fr', nbUrl: 'https://one.example' });
  await members.setAppSettings({ projectProfiles: [] });
  const settings = await members.getAppSettings();
  assert.ok(!isRefused(settings));
  const { language, nbUrl, projectProfiles, defaultDistanceUnits, id } = settings;
  assert.deepEqual(
    { language, nbUrl, projectProfiles, defaultDistanceUnits, id },
    {
      language: 'fr',
      nbUrl: 'https://one.example',
      projectProfiles: [],
      defaultDistanceUnits: 'km',
      id: 'appSettings',
    },
  );
});
