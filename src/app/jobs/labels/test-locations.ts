import type { WorkOrderDocument, WorkOrderTest } from '#bridge/jobs';
import { isRecord } from '#kit/values/is-record';

/** The work order with these places to test: in the test at `place`, or in all of them. */
export function withLocations(
  content: WorkOrderDocument,
  labels: readonly string[],
  testIndex: number | 'all',
): WorkOrderDocument {
  const [order, ...others] = content.cdm;
  if (!Array.isArray(order?.tests)) return content;
  const tests: readonly WorkOrderTest[] = order.tests.map((test, index) =>
    isRecord(test) && (testIndex === 'all' || index === testIndex)
      ? { ...test, testLocations: labels.map((label) => ({ label })) }
      : test,
  );
  return { ...content, cdm: [{ ...order, tests: fixTestPlanIndexes(tests) }, ...others] };
}

/** Numbers all places anew, counted through the tests; the tests keep the numbers that they have themselves. */
function fixTestPlanIndexes(tests: readonly WorkOrderTest[]): readonly WorkOrderTest[] {
  const taken = new Set(tests.map((test) => test?.testPlanIndex));
  let last = 0;
  function nextFreeIndex() {
    do last++;
    while (taken.has(last));
    return last;
  }
  return tests.map((test) =>
    Array.isArray(test?.testLocations)
      ? {
          ...test,
          testLocations: test.testLocations.map((location) => ({ ...location, testPlanIndex: nextFreeIndex() })),
        }
      : test,
  );
}
