// node read.ts <folder>: opens a filled database as after a restart, and reads it as the screens do
import type { ResultDocument } from '#bridge/db';
import { silentHost } from '#test/silent-host';
import { openProjects } from '../../../main/projects/database.ts';
import { inMs, print } from '../figures.ts';
import { blockedNote, observe } from './observe.ts';

const [folder = ''] = process.argv.slice(2);
const opening = await observe(() => openProjects({ folder, ...silentHost }));
const { members, context, close } = opening.result;
print('Opened', inMs(opening.ms), blockedNote(opening.blockedMs));

const tree = await observe(() => members.getAllProjects());
print('Tree', inMs(tree.ms), blockedNote(tree.blockedMs));
const project = tree.result.find(({ name }) => name === 'Bench');

const rows = await observe(async () => {
  const rows = await members.getResultsGrid(project?._id ?? '');
  const columns = await members.loadMeasurementColumns(rows.map(({ id }) => id));
  return { rows, columns };
});
const { length } = rows.result.rows;

const ids = rows.result.rows.filter((_, index) => index % (length / 100) < 1).map(({ id }) => id);
const one = await observe(async () => {
  for (const id of ids) await members.getDocumentId(id);
});

const yardstick = await observe(async () => {
  for (const { id } of rows.result.rows) {
    const read = await context.store.get<ResultDocument>(id, ['json']);
    if ('_attachments' in read) JSON.parse(Buffer.from(read._attachments?.['json']?.data ?? []).toString());
  }
});
const share = (rows.ms / yardstick.ms).toFixed(2);
print(`Grid: ${length} rows with all columns`, inMs(rows.ms), blockedNote(rows.blockedMs));
print('One result opened', inMs(one.ms / ids.length), blockedNote(one.blockedMs));
print('Yardstick: every document read and parsed', inMs(yardstick.ms), blockedNote(yardstick.blockedMs));
print('The grid beside the yardstick', share);
const removal = await observe(() => members.deleteProject(project?._id ?? ''));
print('The project deleted', inMs(removal.ms), blockedNote(removal.blockedMs));
await close();
