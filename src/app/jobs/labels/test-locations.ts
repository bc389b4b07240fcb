import type { WorkOrderDocument, WorkOrderTest } from '#bridge/jobs';
import { isRecord } from '#kit/values/is-record';

/** Returns the content with these labels as the test locations of one test, or of all tests. */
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

/** Numbers the test locations of all tests again. The tests keep their own numbers, which no location may have. */
function fixTestPlanIndexes(tests: readonly WorkOrderTest[]): readonly WorkOrderTest[] {
  const usedIndexes = new Set(tests.map((test) => test?.testPlanIndex));
  let lastIndex = 0;
  function nextFreeIndex() {
    do lastIndex++;
    while (usedIndexes.has(lastIndex));
    return lastIndex;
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
