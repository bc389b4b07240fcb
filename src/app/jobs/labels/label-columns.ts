import type { ColDef, ICellRendererParams } from 'ag-grid-community';
import { columnsFor } from '#kit/grid/columns-for';
import type { LabelRow } from './label-list.ts';

const { text } = columnsFor<LabelRow>();

export const labelColumns: readonly ColDef<LabelRow>[] = [
  {
    colId: 'drag',
    rowDrag: true,
    width: 36,
    sortable: false,
  },
  {
    ...text('label', $localize`Label`, { editable: true }),
    flex: 99, // nearly all of the spare width
    sortable: false, // the order is the user's own
    cellClass: ({ data }) => (data?.problem ? 'kit-status kit-fail invalid-cell' : ''),
    tooltipValueGetter: undefined, // with a renderer it would always show
    equals: () => false, // else a label that became wrong by another one would still look right
    cellRenderer: ({ data, setTooltip }: ICellRendererParams<LabelRow>) => {
      const element = document.createElement('span');
      element.textContent = data?.label ?? '';
      if (data?.problem) setTooltip(data.problem, () => true);
      return element;
    },
  },
];
