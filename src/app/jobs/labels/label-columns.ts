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
    flex: 99, // nearly all of the spare width: the table ends with an empty column that has `flex: 1`
    sortable: false, // the user arranges the labels
    cellClass: ({ data }) => (data?.problem ? 'kit-status kit-fail invalid-cell' : ''),
    tooltipValueGetter: undefined, // with a renderer the grid would show it even for labels that aren't cut off
    equals: () => false, // a label is drawn again even if only its problem has changed, because of another label
    cellRenderer: ({ data, setTooltip }: ICellRendererParams<LabelRow>) => {
      const element = document.createElement('span');
      element.textContent = data?.label ?? '';
      if (data?.problem) setTooltip(data.problem, () => true);
      return element;
    },
  },
];
