import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { CDM } from '#cdm';
import type { ReparseStatus, ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { parserVersion } from '#tracelet';
import { containerFile } from '#test/builders/container-file';
import { documents } from '#test/builders/documents';
import { lossProfileDocument } from '#test/builders/loss-profile-document';
import { sorFile } from '#test/builders/sor-file';
import { openTestProjects } from '#test/projects';

test('results are read again from their files, and the link loss of loss profiles is computed again', async (t) => {
  const { members, context, events, revOf } = await openTestProjects(t);
  const [project] = await members.getAllProjects();
  const place = project?._id ?? '';
  const add = async (name: string, content: CDM | Uint8Array) =>
    (await members.addResultFile(name, place, place, content, '')).id ?? assert.fail(name);
  const ordinary = documents.pmd();
  ordinary.tests[0].label = 'Loss Profile'; // as somebody has named it
  const ids = [
    await add('profile.json', lossProfileDocument()),
    await add('imported.json', documents.cd()),
    await add('a.sor', sorFile()),
    await add('ordinary.pmd', containerFile(ordinary)),
  ];
  const documentOf = async (id = '') => {
    const read = await members.getDocumentId(id);
    assert.ok(!isRefused(read));
    return JSON.parse(Buffer.from(read._attachments?.['json']?.data ?? []).toString());
  };
  const original = await documentOf(ids[2]);
  const before = await revOf(ids[2] ?? '');
  const edit = (cdmVersion: string) => members.updateCdmAttachment(ids[2] ?? '', { ...original, cdmVersion }, before);
  assert.ok(!isRefused(await edit('edited')));
  const stale = await edit('made from what is no longer there');
  assert.equal(isRefused(stale) && stale.status, 409);
  assert.equal((await documentOf(ids[2])).cdmVersion, 'edited');
  const edited = await context.store.get<ResultDocument>(ids[2] ?? '');
  assert.equal(!isRefused(edited) && edited.corrected, true);
  await members.updateDocument({ id: ids[2] ?? '', name: 'A.SOR', location: 'Mine' });

  const counts = await members.reparseCdmFromBinary([...ids, 'gone']);
  assert.deepEqual(counts, { total: 5, succeeded: 2, failed: 1, skipped: 0, noAttachment: 1, lossProfile: 1 });
  assert.deepEqual(
    events
      .filter(({ name }) => name === 'reparseCdmStatusMsg')
      .map(({ payload }) => (payload as ReparseStatus).currentFile),
    ['profile.json', 'imported.json', 'A.SOR', 'ordinary.pmd', 'gone'],
  );
  assert.notEqual((await documentOf(ids[2])).cdmVersion, 'edited');
  const stored = await context.store.get<ResultDocument>(ids[2] ?? '');
  assert.ok(!isRefused(stored));
  assert.deepEqual([stored.location, stored.parserVersion, stored.corrected], ['Mine', parserVersion, undefined]);
});
