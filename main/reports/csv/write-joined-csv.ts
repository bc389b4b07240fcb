import { createReadStream } from 'node:fs';
import { Readable } from 'node:stream';
import { needsUtf8Mark, UTF8_MARK } from '#kit/text/spreadsheet-text';
import { cut } from '#kit/work/in-slices';
import { safeStreamToFile } from '../../files/safe-write-file.ts';
import type { ProjectContext } from '../../projects/context.ts';
import { Workers } from '../../work/workers.ts';
import { reportedProject } from '../report-order.ts';
import { NoResults } from '../report-problem.ts';
import type { ReportTasks } from '../report-tasks.ts';

/** How many results a worker reads in one task. */
const RESULTS_PER_BATCH = 100;

/** Writes the CSV texts of results below a node into one file, and returns how many there are. */
export async function writeJoinedCsv(
  path: string,
  nodeId: string,
  ids: readonly string[],
  { store, log }: Pick<ProjectContext, 'store' | 'log'>,
): Promise<number> {
  const { projectName, settings } = await reportedProject({ store }, nodeId);
  const workers = new Workers<ReportTasks>(new URL('../report-tasks.ts', import.meta.url), 1);
  let count = 0;
  let needsByteOrderMark = false;
  async function* texts() {
    for (const batch of cut(ids, RESULTS_PER_BATCH)) {
      const { made, failed } = await workers.run('csvTexts', store.folder, batch, { projectName, settings });
      for (const [id, why] of Object.entries(failed)) log.error(`[Automation] No CSV text of result ${id}:`, why);
      for (const text of made) {
        needsByteOrderMark ||= needsUtf8Mark(text);
        const separator = count ? '\n' : '';
        count++;
        yield separator + text;
      }
    }
    if (!count) throw new NoResults();
  }
  try {
    await safeStreamToFile(Readable.from(texts()), path);
    // Only the complete text shows whether the file needs a byte order mark, which must come first.
    if (needsByteOrderMark) await safeStreamToFile(Readable.from(withByteOrderMark(path)), path);
    return count;
  } finally {
    await workers.close();
  }
}

async function* withByteOrderMark(path: string) {
  yield Buffer.from(UTF8_MARK);
  yield* createReadStream(path);
}
