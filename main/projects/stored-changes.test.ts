import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { StoredChanges } from '#bridge/db';
import { isRefused, type WriteReply } from '#bridge/replies';
import { otdrDocument } from '#test/builders/otdr-document';
import { openTestProjects } from '#test/projects';
import { storeResults } from '#test/store-results';

const cdm = otdrDocument({ samples: 50 });
const idOf = (reply: WriteReply) => (isRefused(reply) ? assert.fail(reply.message) : reply.id);

test('the screens are told what a write has changed before the write replies', async (t) => {
  const { members, context, events, revOf } = await openTestProjects(t);
  const changesOf = async (write: Promise<unknown>) => {
    await write;
    const pushed = events.splice(0).flatMap(({ name, payload }) => (name === 'stored-changes' ? payload : []));
    return (pushed as StoredChanges[]).map(({ tree, nodes, results, settings }) => ({
      ...(tree && { tree }),
      ...(settings && { settings }),
      nodes,
      results,
    }));
  };
  const ring = idOf(await members.createProject('Ring', {}));
  const north = idOf(await members.addProjectFolder('North', ring, ring));
  events.length = 0;
  const [id = ''] = await storeResults(context, [{ cdm, ancestors: [ring, north] }]);
  const both = [ring, north];
  for (const [what, write, changes] of [
    ['import', async () => {}, { tree: true, nodes: both, results: [id] }],
    ['new label', () => members.updateDocument({ id, location: 'F1' }), { nodes: both, results: [id] }],
    [
      'edited document',
      async () => members.updateCdmAttachment(id, cdm, await revOf(id)),
      { nodes: both, results: [id] },
    ],
    ['units', () => members.updateDocument({ id: ring, name: 'R' }), { tree: true, nodes: [ring], results: [] }],
    ['move', () => members.moveDocuments(ring, [id]), { tree: true, nodes: both, results: [id] }],
    ['removal', () => members.bulkDeleteDocId([{ id }]), { tree: true, nodes: [ring], results: [id] }],
    ['settings', () => members.setAppSettings({ theme: 'dark' }), { settings: true, nodes: [], results: [] }],
  ] as const)
    assert.deepEqual(await changesOf(write()), [changes], what);
  assert.deepEqual(await changesOf(members.updateDocument({ id: 'gone', location: 'F1' })), []);
});

test('a write that fails reports no change, though it shares its commit with others that succeed', async (t) => {
  const { context, events } = await openTestProjects(t);
  events.length = 0;
  const put = (name: string) => context.store.put({ type: 'project', name } as never);
  const failing = context.store.write((transaction) => {
    transaction.put({ type: 'removal', projectId: 'never' });
    transaction.put({ _id: 'never', type: 'project', name: 'Never' } as never);
    throw new Error('No');
  });
  const [one, , other] = await Promise.all([put('One'), failing.catch(() => undefined), put('Other')]);
  const changedNodes = events.flatMap(({ payload }) => (payload as StoredChanges).nodes);
  assert.deepEqual(
    changedNodes,
    [one, other].map((reply) => reply && idOf(reply)),
  );
});
