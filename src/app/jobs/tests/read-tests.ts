import type { WorkOrderDocument } from '#bridge/jobs';
import { isRecord } from '#kit/values/is-record';

/** A test of a job or template, as the page shows it. */
export interface ShownTest {
  readonly label: string;
  readonly description: string;
  readonly type: string;
  readonly configuration?: unknown;
  /** The labels of the test locations. */
  readonly locations: readonly string[];
  /** Type and model of the instruments that can run the test. */
  readonly instruments: readonly string[];
}

/** Returns the items of a list. Items that aren't records become empty ones, so that the others keep their index. */
const recordsIn = (value: unknown) =>
  Array.isArray(value) ? value.map((item: unknown) => (isRecord(item) ? item : {})) : [];
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '');

/** Returns the tests of the first work order. Other programs write such files too: wrong fields count as missing. */
export function readTests(content: WorkOrderDocument | undefined): readonly ShownTest[] {
  const [order] = recordsIn(content?.cdm);
  return recordsIn(order?.['tests']).map((test) => ({
    label: textOf(test['label']),
    description: textOf(test['description']),
    type: textOf(test['type']),
    configuration: test['configuration'],
    locations: recordsIn(test['testLocations']).map(({ label }) => textOf(label)),
    instruments: recordsIn(test['deployableTo'])
      .map(({ assetType, model }) => `${textOf(assetType)} ${textOf(model)}`.trim())
      .filter(Boolean),
  }));
}
