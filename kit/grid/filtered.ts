import type { IDateFilterParams, ITextFilterParams } from 'ag-grid-community';

const textFilter: ITextFilterParams = {
  filterOptions: ['contains', 'notContains', 'equals', 'startsWith', 'endsWith'],
};
/** Lets the user filter a column of texts: `{ ...text('name', …), ...filteredText }`. */
export const filteredText = { filter: 'agTextColumnFilter', filterParams: textFilter } as const;

const dateFilter: IDateFilterParams = {
  buttons: ['reset', 'apply'],
  closeOnApply: true,
  comparator(filterDay: Date, value: unknown) {
    const time = new Date(String(value ?? ''));
    return Number.isNaN(time.getTime()) ? -1 : time.setHours(0, 0, 0, 0) - filterDay.getTime();
  },
};
/** Lets the user filter a column of times by calendar days. A missing time is earlier than any other. */
export const filteredTime = { filter: 'agDateColumnFilter', filterParams: dateFilter } as const;
