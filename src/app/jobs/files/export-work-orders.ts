import type { JobRow, JobType, WorkOrderDocument } from '#bridge/jobs';
import { failed, type Notice, success, warning } from '../../state/snackbar.service.ts';
import { outgoingWorkOrder } from '../outgoing-work-order.ts';
import type { WorkOrders } from '../work-orders.ts';

interface Words {
  ending: string;
  /** How the name of a file with several jobs or templates begins. */
  namePrefix: string;
  nothingSelected: string;
  nothingExported: string;
  exported(count: number, failedCount: number): string;
}
const words: Readonly<Record<JobType, Words>> = {
  JOB: {
    ending: '.job.json',
    namePrefix: 'jobs',
    nothingSelected: $localize`No jobs selected for export`,
    nothingExported: $localize`Failed to prepare jobs for export`,
    exported(count, failedCount) {
      if (failedCount) return $localize`Jobs exported: ${count}:count:, failed: ${failedCount}:failed:`;
      return count === 1 ? $localize`Job exported successfully` : $localize`Successfully exported ${count}:count: jobs`;
    },
  },
  TEMPLATE: {
    ending: '.tpl.json',
    namePrefix: 'templates',
    nothingSelected: $localize`No templates selected for export`,
    nothingExported: $localize`Error exporting templates`,
    exported: (count) =>
      count === 1
        ? $localize`1 template exported successfully`
        : $localize`${count}:count: templates exported successfully`,
  },
};

/**
 * Writes jobs or templates into one file, with all their work orders. Returns the notice for the user, or undefined if
 * `save` returns false because the user has cancelled.
 */
export async function exportWorkOrders(
  orders: WorkOrders,
  rows: readonly JobRow[],
  save: (name: string, content: Uint8Array) => Promise<boolean>,
): Promise<Notice | undefined> {
  const { ending, namePrefix, nothingSelected, nothingExported, exported } = words[orders.type];
  const documents: WorkOrderDocument[] = [];
  for (const row of rows) {
    const content = await orders.getWorkOrder(row);
    if (content?.cdm?.length) documents.push(outgoingWorkOrder(orders.type, row, content));
  }
  const [first] = documents;
  if (!first) return rows.length ? [nothingExported, failed] : [nothingSelected, warning];

  const { cdmVersion = '2.2' } = first;
  const isSingle = rows.length === 1;
  const document = isSingle ? first : { cdmVersion, cdm: documents.flatMap(({ cdm }) => cdm) };
  const name = isSingle ? rows[0]?.name : `${namePrefix}_${timeForName()}`;
  const content = new TextEncoder().encode(JSON.stringify(document, undefined, 2));
  if (!(await save(`${name || 'export'}${ending}`, content))) return undefined;
  const failedCount = rows.length - documents.length;
  return [exported(documents.length, failedCount), failedCount ? warning : success];
}

/** Returns the time in UTC, as in "2024-05-01T12-34-56". */
const timeForName = () => new Date().toISOString().slice(0, 19).replaceAll(':', '-');
