import { rangedFiles, type ReportKind } from '../report-kind.ts';
import { NoResults } from '../report-problem.ts';

const RESULTS_PER_ARCHIVE = 100;

/** A CSV file for each result, with everything that was measured. Several files are packed into a ZIP archive. */
export const detailedReportCsv: ReportKind = {
  isAllOrNothing: true,
  files: (order) => rangedFiles(order, RESULTS_PER_ARCHIVE, order.resultIds.length === 1 ? 'csv' : 'zip'),
  async write(path, { resultIds }, { database, order: { projectName, settings }, workers, done, skip }) {
    const failed = Object.entries(
      await workers.run('writeCsvFile', path, database, resultIds, { projectName, settings }),
    );
    for (const [id, why] of failed) skip(id, why);
    if (failed.length === resultIds.length) throw new NoResults();
    done(resultIds.length - failed.length);
  },
};
