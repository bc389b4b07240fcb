// Works on a project database until it is killed, and prints each step: node worker.ts <folder>
import { writeSync } from 'node:fs';
import { join } from 'node:path';
import type { ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { documents } from '#test/builders/documents';
import { sorFile } from '#test/builders/sor-file';
import { openProjects } from '../../main/projects/database.ts';
import { silentHost } from '../silent-host.ts';
import { ARCHIVE, type Step } from './step.ts';

const [folder = ''] = process.argv.slice(2);
const { members, context } = await openProjects({ folder, ...silentHost });

/** Writes synchronously: the parent gets the line even if this process is killed right after it. */
const report = (step: Step) => void writeSync(1, `${JSON.stringify(step)}\n`);
const pick = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)] as T;
const results = () => context.store.find<ResultDocument>({ where: { type: 'result' } });
const mark = () => Math.random().toString(36).slice(2);

/** Each step reports what it is about to change, and then what the database has acknowledged. */
const steps = {
  async importFile(projectId: string) {
    report({ begun: [] });
    const bytes = sorFile({ samples: 2000, serialNumber: mark() });
    const { id } = await members.addResultFile('a.sor', projectId, projectId, bytes, '');
    if (id) report({ kept: { [id]: { parent: projectId } } });
  },
  async importDocument(projectId: string) {
    report({ begun: [] });
    const document = documents.tier1({ testTime: mark() });
    const { id } = await members.addResultFile('a.json', projectId, projectId, document, '');
    if (id) report({ kept: { [id]: { parent: projectId } } });
  },
  async edit(_projectId: string, { _id: id, parent }: ResultDocument) {
    report({ begun: [id] });
    const location = mark();
    if (!isRefused(await members.updateDocument({ id, location }))) report({ kept: { [id]: { parent, location } } });
  },
  async editDocument(_projectId: string, { _id: id, _rev }: ResultDocument) {
    report({ begun: [id] });
    const cdm = { ...documents.pmd(), cdmVersion: mark() };
    const reply = await members.updateCdmAttachment(id, cdm, _rev);
    if (!isRefused(reply)) report({ kept: { [id]: { cdmVersion: cdm.cdmVersion } } });
  },
  async move(projectId: string, { _id: id }: ResultDocument) {
    report({ begun: [id] });
    const moved = await members.moveDocuments(projectId, [id]);
    if ('succeeded' in moved && moved.succeeded) report({ kept: { [id]: { parent: projectId } } });
  },
  async remove(_projectId: string, { _id }: ResultDocument) {
    report({ begun: [_id] });
    await members.bulkDeleteDocId([{ _id }]);
    report({ gone: [_id] });
  },
  async removeProject(projectId: string) {
    const below = (await results()).filter((result) => result.projectId === projectId).map(({ _id }) => _id);
    report({ begun: [projectId, ...below] });
    await members.deleteProject(projectId);
    report({ gone: [projectId, ...below] });
  },
  /** Archives a project and imports it again, which gives new identifiers to all its documents. */
  async archive(projectId: string) {
    const below = (await results()).filter((result) => result.projectId === projectId).map(({ _id }) => _id);
    report({ begun: [projectId, ...below], archiving: { projectId, results: below.length } });
    const archived = await members.exportProject(projectId, folder, ARCHIVE, true);
    if (archived !== 'success') throw new Error(`Not archived: ${archived.error}`);
    report({ gone: [projectId, ...below] });
    const back = await members.importProject(join(folder, ARCHIVE));
    if (!back || 'error' in back) throw new Error(`Not brought back: ${back?.error}`);
    const again = (await results()).filter((result) => result.projectId === back.id);
    if (again.length !== below.length) throw new Error(`${below.length} results archived, ${again.length} came back`);
    report({ kept: Object.fromEntries(again.map(({ _id, parent }) => [_id, { parent }])) });
  },
};

for (;;) {
  const projects = await members.getAllProjects();
  if (projects.length < 4) {
    await members.createProject(mark(), {});
    continue;
  }
  const stored = await results();
  const names = Object.keys(steps) as (keyof typeof steps)[];
  const name = stored.length < 10 ? pick(['importFile', 'importDocument'] as const) : pick(names);
  if (name === 'removeProject' && Math.random() < 0.7) continue; // otherwise there would be few results
  await steps[name](pick(projects)._id, pick(stored));
}
