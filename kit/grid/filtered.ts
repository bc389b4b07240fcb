import type { IDateFilterParams, ITextFilterParams } from 'ag-grid-community';

const textFilter: ITextFilterParams = {
  filterOptions: ['contains', 'notContains', 'equals', 'startsWith', 'endsWith'],
};
/** Makes a column of texts one that can be filtered: `{ ...text('name', …), ...filteredText }`. */
export const filteredText = { filter: 'agTextColumnFilter', filterParams: textFilter } as const;

const dateFilter: IDateFilterParams = {
  buttons: ['reset', 'apply'],
  closeOnApply: true,
  comparator(filterDay: Date, value: unknown) {
    const time = new Date(String(value ?? ''));
    return Number.isNaN(time.getTime()) ? -1 : time.setHours(0, 0, 0, 0) - filterDay.getTime();
  },
};
/** The same for times: it compares calendar days, and what has no time is earlier than any. */
export const filteredTime = { filter: 'agDateColumnFilter', filterParams: dateFilter } as const;
