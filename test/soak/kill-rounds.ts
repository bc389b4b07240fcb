import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { DatabaseSync } from 'node:sqlite';
import { setTimeout as wait } from 'node:timers/promises';
import type { ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { type Projects, openProjects } from '../../main/projects/database.ts';
import { finishRemovals } from '../../main/projects/remove/remove-project.ts';
import { silentHost } from '../silent-host.ts';
import { Acknowledged, ARCHIVE, type Archiving, type Step } from './step.ts';

/** Kills a program that works on the database again and again, and checks after each end that nothing was lost. */
export async function killRounds(folder: string, rounds: number, afterRound?: (acknowledged: Acknowledged) => void) {
  const acknowledged = new Acknowledged();
  for (let round = 1; round <= rounds; round++) {
    await workUntilKilled(folder, acknowledged);
    checkFile(folder);
    const projects = await openProjects({ folder, ...silentHost });
    await finishRemovals(projects.context.store);
    await checkResults(projects, acknowledged);
    if (acknowledged.archiving) await checkArchive(projects, folder, acknowledged.archiving);
    await projects.close();
    afterRound?.(acknowledged);
  }
}

async function workUntilKilled(folder: string, acknowledged: Acknowledged): Promise<void> {
  const worker = spawn(process.execPath, [join(import.meta.dirname, 'worker.ts'), folder], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(worker, 'exit');
  const lines = createInterface({ input: worker.stdout });
  let killing: Promise<unknown> | undefined;
  for await (const line of lines) {
    killing ??= wait(Math.random() * 600).then(() => worker.kill('SIGKILL'));
    acknowledged.note(JSON.parse(line) as Step);
  }
  const [code, signal] = await ended;
  assert.equal(signal, 'SIGKILL', `the worker ended by itself with ${code}`);
  acknowledged.end();
}

function checkFile(folder: string): void {
  const db = new DatabaseSync(join(folder, 'projectdb', 'store.sqlite'));
  assert.equal(db.prepare('PRAGMA integrity_check').get()?.['integrity_check'], 'ok');
  const strays = 'SELECT count(*) AS n FROM attachment LEFT JOIN doc ON doc.key = attachment.doc WHERE body IS NULL';
  assert.equal(db.prepare(strays).get()?.['n'], 0, 'attachments without a document');
  db.close();
}

async function checkResults({ context, members }: Projects, { kept, gone }: Acknowledged): Promise<void> {
  const projects = new Set((await members.getAllProjects()).map(({ _id }) => _id));
  for await (const slice of context.store.list<ResultDocument>({ type: 'result' })) {
    for (const { document, derived } of slice) {
      const result = await context.store.get<ResultDocument>(document._id, ['json', 'binary']);
      assert.ok(!isRefused(result));
      assert.ok(derived, 'a result without grid values');
      assert.ok(projects.has(result.projectId), 'a result of a project that is gone');
      assert.ok(result._attachments?.['json']?.data?.length, 'a result without its document');
      if (result.name === 'a.sor') assert.ok(result._attachments['binary']?.data?.length, 'a result without its file');
    }
  }
  for (const id of gone) assert.ok(isRefused(await context.store.get(id)), `${id} is back`);
  for (const [id, expected] of kept) {
    const result = await context.store.get<ResultDocument>(id, ['json']);
    assert.ok(!isRefused(result), `${id} is lost`);
    const { cdmVersion } = JSON.parse(Buffer.from(result._attachments?.['json']?.data ?? []).toString());
    assert.deepEqual({ ...expected, ...pick({ ...result, cdmVersion }, expected) }, expected, `${id} lost a change`);
  }
}

/** Checks a project that was being archived or imported again: its results must all be here or in the archive. */
async function checkArchive({ context, members }: Projects, folder: string, { projectId, results }: Archiving) {
  const count = (id: string) => context.store.read((reading) => reading.count({ type: 'result', projectId: id }));
  if (!isRefused(await context.store.get(projectId))) return assert.equal(await count(projectId), results);
  const back = await members.importProject(join(folder, ARCHIVE));
  assert.ok(back && 'id' in back, `the archive is lost: ${JSON.stringify(back)}`);
  assert.equal(await count(back.id), results, 'the archive lacks results');
}

const pick = (from: object, keys: object) =>
  Object.fromEntries(Object.entries(from).filter(([key]) => Object.hasOwn(keys, key)));
