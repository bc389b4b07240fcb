import { info, type Notice } from '../../state/snackbar.service.ts';
import type { WorkOrders } from '../work-orders.ts';
import { addDocuments } from './add-documents.ts';
import { importTexts } from './import-texts.ts';
import { readWorkOrders } from './read-work-orders.ts';

/**
 * Imports a `.job.json` or `.tpl.json` file, and selects the first job or template that was added. Returns the notice
 * for the user. `tellStart` shows another notice before several jobs are imported.
 */
export async function importWorkOrders(
  orders: WorkOrders,
  file: Blob,
  tellStart: (...notice: Notice) => void,
): Promise<Notice> {
  const texts = importTexts[orders.type];
  const text = await file.text().catch(() => undefined);
  if (text === undefined) return texts.unreadable;
  const read = readWorkOrders(text, orders.type);
  if ('refused' in read) return texts[read.refused];

  const { documents, isList } = read;
  const isSingle = documents.length === 1 && !isList;
  if (orders.type === 'JOB' && !isSingle)
    tellStart($localize`Preparing to import ${documents.length}:count: jobs...`, info);
  const added = await orders.inTurn(() => addDocuments(orders, documents));
  if (!isSingle) return texts.several(added);
  const [skipped] = added.skipped;
  if (skipped) return skipped.name === undefined ? texts.wrongContent : texts.duplicate;
  return added.ids.length ? texts.imported : texts.notStored;
}
