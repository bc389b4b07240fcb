// How long a job from a cloud service takes to import, compared with the same files from disk. The service runs in a
// process of its own.
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { isRefused } from '#bridge/replies';
import { sorFile } from '#test/builders/sor-file';
import { buildFor, logIn } from '#test/cloud/open-test-cloud';
import { simulatedKeyring } from '#test/simulated-keyring';
import { silentHost } from '#test/silent-host';
import { openCloud } from '../../main/cloud/open-cloud.ts';
import { openProjects } from '../../main/projects/database.ts';
import { openSecrets } from '../../main/settings/secrets.ts';
import { blockedNote, observe } from './database/observe.ts';
import { inMs, print, wanted } from './figures.ts';

const FEW_FILES = 300;
const MANY_FILES = 1500;

const folder = mkdtempSync(join(tmpdir(), 'cloud-bench-'));
const service = fork(join(import.meta.dirname, 'cloud/serve.ts'), [String(MANY_FILES)]);
const [url] = (await once(service, 'message')) as [string];
const projects = await openProjects({ folder, ...silentHost });
const { members } = projects;
const secrets = openSecrets(simulatedKeyring());
const window = {
  push: silentHost.push,
  bringPopupToFront: () => {},
  clearCookies: async () => {},
  openPopup: (address: string, isAnswer: (address: URL) => boolean) => logIn('anna', address, isAnswer),
};
const open = () =>
  openCloud({ build: buildFor(url), log: silentHost.log, secrets, projects: Promise.resolve(projects), window });

async function newProject(name: string) {
  const project = await members.createProject(name, {});
  if (isRefused(project)) throw new Error(project.message);
  return { projectId: project.id, parentId: project.id };
}

try {
  const { nimbrel } = open().handlers;
  await nimbrel.checkAuthenticate(url);
  const listed = await nimbrel.getJobFileInfo('HM-0412');
  const files = 'value' in listed ? listed.value : [];

  const paths = files.slice(0, FEW_FILES).map(({ name }, seed) => {
    const path = join(folder, name);
    writeFileSync(path, sorFile({ samples: 16_000, seed, serialNumber: name }));
    return path;
  });
  const { projectId, parentId } = await newProject('Disk');
  const disk = await observe(() => members.addMultipleResultFiles(projectId, parentId, paths));
  print(`${disk.result.succeeded} files from disk`, inMs(disk.ms), blockedNote(disk.blockedMs));

  for (const count of [FEW_FILES, MANY_FILES]) {
    const place = await newProject(`Cloud ${count}`);
    const { result, ms, blockedMs } = await observe(() => nimbrel.importFiles(files.slice(0, count), place, ''));
    print(`${result.imported} files from the cloud`, inMs(ms), blockedNote(blockedMs));
    if (count === FEW_FILES) print('… beside those from disk', (ms / disk.ms).toFixed(2), wanted(2));
  }

  const settings = await members.getAppSettings();
  const login = isRefused(settings) ? undefined : settings.nbAccess;
  await members.setAppSettings({ nbAccess: login && { ...login, accessExpiry: 0 } });
  const realFetch = globalThis.fetch;
  let refreshes = 0;
  globalThis.fetch = (address, options) => {
    if (String(address).includes('grant_type=refresh_token')) refreshes++;
    return realFetch(address, options);
  };
  const next = open().handlers.nimbrel;
  await Promise.all(Array.from({ length: 10 }, () => next.getJobFileInfo('HM-0412')));
  print('Ten requests with an expired token', `${refreshes} refresh`, wanted(1));
} finally {
  service.disconnect();
  await projects.close();
  rmSync(folder, { recursive: true });
}
