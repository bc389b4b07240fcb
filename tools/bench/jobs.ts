// How long it takes to list 5,000 jobs with 400 places each, compared with reading all of them; then how quickly their
// page and a list of 10,000 labels respond.
import { mkdirSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { jobStore } from '../../main/jobs/job-store.ts';
import type { StoredJob } from '../../main/jobs/stored-job.ts';
import { Store } from '../../main/store/store.ts';
import { exampleTemplates } from '../example-templates.ts';
import { blockedNote, observe } from './database/observe.ts';
import { inMs, print, wanted } from './figures.ts';
import { measureJobPages } from './job-pages/job-pages.ts';

const JOBS = 5000;
const testLocations = Array.from({ length: 400 }, (_, index) => ({
  label: `F${index + 1}`,
  testPlanIndex: index + 10,
}));
const template = exampleTemplates['OTDR-with-end-faces.tpl.json'];
const contentOf = (name: string) => ({
  cdm: (template?.cdm ?? []).map((order) => ({
    ...order,
    tests: order.tests?.map((test) => ({ ...test, label: `${test.label} of ${name}`, testLocations })),
  })),
});

const folder = mkdtempSync(join(tmpdir(), 'jobs-bench-'));
mkdirSync(join(folder, 'database'));
const store = new Store<StoredJob>(join(folder, 'database', 'job-template-db'), { indexes: [['type']] });
const jobs = jobStore(store);
try {
  const adding = await observe(async () => {
    for (let index = 0; index < JOBS; index++)
      await jobs.addJobTemplate(`Ring-${index}`, contentOf(`Ring-${index}`), 'JOB');
  });
  print(`${JOBS} jobs added`, `${inMs(adding.ms / JOBS)} each`, blockedNote(adding.blockedMs));
  const listing = await observe(() => jobs.getAllJobs());
  print(`${listing.result.length} jobs listed`, inMs(listing.ms), blockedNote(listing.blockedMs));
  const reading = await observe(async () => {
    for (const { id } of listing.result) await jobs.getWorkOrder(id);
  });
  print('Yardstick: every job read', inMs(reading.ms), blockedNote(reading.blockedMs));
  print('The list beside the yardstick', (listing.ms / reading.ms).toFixed(3), wanted(0.05));
} finally {
  store.close();
}
await measureJobPages(folder);
