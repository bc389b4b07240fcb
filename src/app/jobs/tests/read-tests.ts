import type { WorkOrderDocument } from '#bridge/jobs';
import { isRecord } from '#kit/values/is-record';

/** A test of a job or template, as the cards show it. */
export interface ShownTest {
  readonly label: string;
  readonly description: string;
  readonly type: string;
  readonly configuration?: unknown;
  /** Labels of the places to test. */
  readonly locations: readonly string[];
  /** Type and model of those that can run it. */
  readonly instruments: readonly string[];
}

/** What is no record counts as an empty one: tests are known by their place. */
const recordsIn = (value: unknown) =>
  Array.isArray(value) ? value.map((item: unknown) => (isRecord(item) ? item : {})) : [];
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '');

/** Those of the first work order. They come from files of others: what is not as it should be counts as missing. */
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
