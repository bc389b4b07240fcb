import type { TestType } from '../test-types.ts';
import type { ColumnDefinition, ColumnGroup, ColumnModel, ColumnType } from './column-model.ts';
import { combinedColumns } from './combined.ts';
import { attenuationProfileColumns, chromaticDispersionColumns, pmdColumns } from './dispersion.ts';
import { inspectionColumns } from './inspection.ts';
import { opticalLossColumns, opticalPowerMpoColumns, powerMeterColumns } from './loss-and-power.ts';
import { otdrColumns } from './otdr.ts';
import { clarponColumns, ontDetectionColumns } from './pon.ts';
import { tier1Columns, tier1MpoColumns, tier1MpoReferenceColumns } from './tier1.ts';

const common = (name: string, header: string, type: ColumnType, enabled = true): ColumnDefinition => ({
  name,
  header,
  enabled,
  type,
  category: 'Common.common',
});

const byTestType: Record<TestType, ColumnGroup> = {
  OTDR: otdrColumns,
  ravlin: combinedColumns,
  tier1: tier1Columns,
  tier1mpo: tier1MpoColumns,
  tier1mporeference: tier1MpoReferenceColumns,
  fiberInspection: inspectionColumns,
  powermeter: powerMeterColumns,
  opticalloss: opticalLossColumns,
  opticalpowermpo: opticalPowerMpoColumns,
  clarpon: clarponColumns,
  ontdetection: ontDetectionColumns,
  cd: chromaticDispersionColumns,
  pmd: pmdColumns,
  ap: attenuationProfileColumns,
};

/** All columns that the results grid can show. Don't change this object: projects have their own copies. */
export const columnsData: ColumnModel = {
  Common: {
    name: 'Common',
    enabled: true,
    common: [
      common('Timestamp', 'Timestamp', 'datetime'),
      common('Status', 'Status', 'status'),
      common('Location', 'Label', 'string'),
      common('Test', 'Test', 'string'),
      common('site', 'Site', 'string'),
      common('technician', 'Tech Id', 'string'),
      common('device', 'Instrument', 'string', false),
      common('serialNo', 'Serial Number', 'string', false),
      common('workOrderId', 'Work Order', 'string', false),
    ],
  },
  ...byTestType,
};
