import type { Tier1Loss } from '#cdm';
import { columnsFor } from '#kit/grid/columns-for';

const { text, number, status } = columnsFor<Tier1Loss>();

export const lossColumns = [
  text('fiber', $localize`Fiber`, { width: 80 }),
  text('direction', $localize`Direction`, { width: 100 }),
  number('loss', $localize`Loss (dB)`, { width: 100, decimals: 2 }),
  number('lossMarginUpper', $localize`Loss Margin Upper (dB)`, { decimals: 2 }),
  status('lossTestStatus', $localize`Loss Test Status`),
  number('powerReference', $localize`Power Reference (dBm)`, { decimals: 2 }),
];
