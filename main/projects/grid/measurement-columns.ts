import type { MeasurementColumnValues, ResultDocument } from '#bridge/db';
import type { ProjectContext } from '../context.ts';
import { fileNameOf } from '../results/file-name.ts';
import { readValues, type ListedValues } from './read-values.ts';

/** Results read before other work gets its turn: a few milliseconds. */
const SLICE = 500;

/** The measurement columns of results, in the order asked for; results that are gone are left out. */
export const loadMeasurementColumns = ({ store, log }: ProjectContext) =>
  async function (resultIds: readonly string[]): Promise<MeasurementColumnValues[]> {
    log.info(`Loading measurement columns for ${resultIds.length} results`);
    const loaded: MeasurementColumnValues[] = [];
    for (let at = 0; at < resultIds.length; at += SLICE) {
      const ids = resultIds.slice(at, at + SLICE);
      const listed = await store.read((transaction) =>
        ids.flatMap((id) => transaction.listed<ResultDocument>(id) ?? []),
      );
      for (const result of await readValues({ store, log }, listed)) loaded.push(valuesOf(result));
    }
    log.info(`Successfully loaded measurement columns for ${loaded.length} results`);
    return loaded;
  };

const valuesOf = ({ document, values: { columns } }: ListedValues): MeasurementColumnValues => ({
  ...columns,
  description: columns['description'] || fileNameOf(document.name ?? ''),
  id: document._id,
});
