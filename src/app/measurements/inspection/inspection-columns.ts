import type { InspectionZone } from '#cdm';
import { columnsFor } from '#kit/grid/columns-for';

const { text, status } = columnsFor<InspectionZone>();

export const zoneColumns = [
  text('name', $localize`Zone`, { width: 200 }),
  status('passesAll', $localize`Passes All`),
  status('passesDefects', $localize`Defects`),
  status('passesScratches', $localize`Scratches`),
];
