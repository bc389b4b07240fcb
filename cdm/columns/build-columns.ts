import { testTypes, type TestType } from '../test-types.ts';
import type { ColumnDefinition, ColumnGroup, ColumnType } from './column-model.ts';

type Options = Pick<ColumnDefinition, 'decimals' | 'zeroAsDash' | 'transform'>;

const columnOf =
  (type: ColumnType) =>
  (name: string, header: string, cdmPath: string, options: Options = {}): ColumnDefinition => ({
    name,
    header,
    enabled: true,
    type,
    cdmPath,
    ...options,
  });

export const text = columnOf('string');
export const number = columnOf('number');
export const status = columnOf('status');
export const length = columnOf('length');
export const time = columnOf('datetime');
export const bytes = columnOf('hexString');
export const capitals = columnOf('toUpperString');

const columnsOfEveryType = [
  text('description', 'Description', 'tests[0].description'),
  text('comment', 'Comment', 'tests[0].results.comment'),
];

/** Makes the columns of a test type: those shown at first, and those that the user can add. */
export function measurementGroup(
  type: TestType,
  shown: readonly ColumnDefinition[],
  further: readonly ColumnDefinition[] = [],
): ColumnGroup {
  const hidden = [...further, ...columnsOfEveryType].map((column) => ({ ...column, enabled: false }));
  const category = `${type}.measurements`;
  return {
    name: testTypes[type].label,
    enabled: true,
    measurements: [...shown, ...hidden].map((column) => ({ ...column, category })),
  };
}
