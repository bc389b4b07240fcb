// Imports from a simulated cloud service that sends far too much, and checks the memory that this takes.
import assert from 'node:assert/strict';
import { Readable } from 'node:stream';
import type { TestContext } from 'node:test';
import { openTestCloud } from '../cloud/open-test-cloud.ts';
import { checkMemory } from './check-memory.ts';
import { largeResult } from './large-result.ts';

const values = Buffer.alloc(2 ** 20, '{}, ');
function* list(name: string, megabytes: number) {
  yield `{"${name}": [`;
  for (let part = 0; part < megabytes; part++) yield values;
  yield '0]}';
}
const answer = (name: string, megabytes: number) => () => Readable.from(list(name, megabytes));

const ends: (() => unknown)[] = [];
const t = { after: (end: () => unknown) => ends.push(end) } as unknown as TestContext;
const { service, nimbrel, projects, fileStatuses } = await openTestCloud(t);
await nimbrel.checkAuthenticate(service.url);

for (const megabytes of [Infinity, 120]) {
  service.faults.set('searchbyworkorder', answer('result', megabytes));
  assert.deepEqual(await nimbrel.getJobFileInfo('HM'), { failure: { reason: 'tooLarge' } });
}

service.faults
  .set('/endless', answer('tests', Infinity))
  .set('/many', answer('tests', 120))
  .set('/pictures', () => Readable.from(largeResult()));
const names = ['endless', 'many'].flatMap((name) => Array.from({ length: 10 }, (_, index) => `${name} ${index}.json`));
const files = [...names, 'pictures.json'].map((name) => ({ _id: name, name }));
const [project] = await projects.members.getAllProjects();
const id = project?._id ?? assert.fail();
await nimbrel.importFiles(files, { projectId: id, parentId: id }, 'run');
for (const { name } of files) {
  const end = fileStatuses().findLast(({ id }) => id === name);
  const expected = { e: 'download error', m: 'import error', p: 'done' }[name[0] ?? ''];
  assert.equal(end?.state, expected, JSON.stringify(end));
}
await checkMemory('the cloud sent too much');
for (const end of ends) await end();
