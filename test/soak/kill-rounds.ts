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
import { Acknowledged, type Step } from './step.ts';

/** Kills a program that works on the database again and again, and checks after each end that nothing was lost. */
export async function killRounds(folder: string, rounds: number, told?: (round: number, kept: number) => void) {
  const acknowledged = new Acknowledged();
  for (let round = 1; round <= rounds; round++) {
    await workUntilKilled(folder, acknowledged);
    checkFile(folder);
    const projects = await openProjects({ folder, ...silentHost });
    await finishRemovals(projects.context.store);
    await checkResults(projects, acknowledged);
    await projects.close();
    told?.(round, acknowledged.kept.size);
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

const pick = (from: object, keys: object) =>
  Object.fromEntries(Object.entries(from).filter(([key]) => Object.hasOwn(keys, key)));
