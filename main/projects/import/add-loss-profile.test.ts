import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { ResultDocument } from '#bridge/db';
import { hollowCoreLink, truthOf } from '#test/builders/hollow-core-link';
import { hollowCorePair } from '#test/builders/hollow-core-pair';
import { openTestProjects } from '#test/projects';

test('two stored results can be merged into a third one any number of times', async (t) => {
  const { members, context } = await openTestProjects(t);
  const [project] = await members.getAllProjects();
  const id = project?._id ?? assert.fail();
  const results = () => context.store.find<ResultDocument>({ where: { type: 'result' }, sortBy: 'name' });
  const [a = '', b = ''] = await Promise.all(
    hollowCorePair(9, { samples: 14_000 }).map(async (cdm, end) => {
      const reply = await members.addResultFile(`${'AB'[end]}.json`, id, id, cdm, '');
      return reply.id;
    }),
  );
  await members.updateDocument({ id: a, location: 'Span 5', site: 'North' });

  const merge = () => members.mergeHollowCore(id, id, [a, b]);
  const replies = [...(await Promise.all([merge(), merge()])), await merge()];
  assert.deepEqual(
    replies.map(({ type, message }) => [type, message]),
    Array(3).fill(['OK', 'File saved']),
  );
  const profiles = (await results()).filter(({ measTypeLabel }) => measTypeLabel === 'loss profile');
  assert.deepEqual(profiles.map(({ _id }) => _id).sort(), replies.map((reply) => reply.id).sort());
  const { name, location, site, wavelength, status } = profiles[0]!;
  assert.deepEqual([location, site, wavelength, status], ['Span 5', 'North', 1550, 'fail']);
  assert.match(name, /^LP_EG-0412_F12_A-B_1550_202612180912\d\d\.json$/);

  const reading = await members.measureHollowCore(a);
  assert.ok(Math.abs(reading!.lengthM - truthOf(hollowCoreLink(9)).lengthM) < 100);
  assert.deepEqual([reading?.wavelengthNm, reading?.pulseNs, reading?.direction], [1550, 3000, 'A>B']);

  assert.equal(((await members.bulkDeleteDocId([{ id: b }])) as unknown[]).length, 1);
  assert.deepEqual(await merge(), {
    type: 'ERROR',
    message: 'One of the two results no longer exists.',
    wavelengthNm: undefined,
  });
  assert.equal((await results()).length, 4);
  assert.equal(await members.measureHollowCore(b), undefined);
});
