import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { isRefused } from '#bridge/replies';
import { openTestProjects } from '#test/projects';

test('given settings replace stored ones whole, the others stay', async (t) => {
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

test('the cloud login comes back, and lies nowhere in clear', async (t) => {
  const { members, context, folder } = await openTestProjects(t);
  const nbAccess = { access_token: 'very-secret' };
  await members.setAppSettings({ nbAccess });
  await members.updateDocument({ id: 'appSettings', nbAccess });
  const read = await members.getAppSettings();
  assert.deepEqual(!isRefused(read) && read.nbAccess, nbAccess);
  context.store.close();
  assert.equal(readFileSync(join(folder, 'projectdb', 'store.sqlite')).includes('very-secret'), false);
});
