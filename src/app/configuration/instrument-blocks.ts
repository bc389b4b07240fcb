import type { CDM } from '#cdm';
import { camelToTitleCase } from '#kit/text/key-titles';
import { isRecord, recordsOf } from '#kit/values/is-record';
import type { ConfigRecord } from './sections/fields.ts';

/** The details of an instrument or of one of its modules. */
export interface InstrumentBlock {
  readonly heading: string;
  readonly lines: readonly { readonly label: string; readonly text: string; readonly isDate: boolean }[];
}

export interface InstrumentOption {
  readonly name?: string;
  readonly description?: string;
  readonly optionLicenseType?: string;
  readonly expirationDate?: string;
}

/**
 * Returns a list with the blocks of the instrument and its modules. If there was a second instrument, at the other end
 * of the fiber, it has a list of its own.
 */
export function instrumentBlocks({ assetInfo }: Pick<CDM, 'assetInfo'>): readonly (readonly InstrumentBlock[])[] {
  const local: ConfigRecord = isRecord(assetInfo) ? assetInfo : {};
  const remote = local['instrumentRemote'];
  if (!isRecord(remote)) return [unitBlocks($localize`Instrument`, local)];
  return [unitBlocks($localize`Local Instrument`, local), unitBlocks($localize`Remote Instrument`, remote)];
}

export const instrumentOptions = ({ assetInfo }: Pick<CDM, 'assetInfo'>): readonly InstrumentOption[] =>
  [assetInfo?.swOptions, assetInfo?.hwOptions].flatMap(recordsOf);

const unitBlocks = (heading: string, unit: ConfigRecord): InstrumentBlock[] => [
  blockOf(heading, unit, ['modulesInfo', 'swOptions', 'instrumentRemote']),
  ...recordsOf(unit['modulesInfo']).map((module) => blockOf($localize`Module`, module, ['swOptions'])),
];

const labels: Readonly<Record<string, string>> = {
  assetType: $localize`Asset Type`,
  calibrationDate: $localize`Calibration Date`,
  hwOptions: $localize`Hardware Options`,
  manufacturer: $localize`Manufacturer`,
  mfgDateIso: $localize`Manufacturing Date`,
  model: $localize`Model`,
  serialNo: $localize`Serial Number`,
  swVersion: $localize`Software Version`,
  techId: $localize`Tech Id`,
  uniqueId: $localize`Unique ID`,
};

function blockOf(heading: string, record: ConfigRecord, excludedKeys: readonly string[]): InstrumentBlock {
  const lines = Object.keys(record)
    .sort()
    .filter((key) => !excludedKeys.includes(key) && String(record[key] ?? '').trim())
    .map((key) => ({
      label: Object.hasOwn(labels, key) ? labels[key]! : camelToTitleCase(key.trim()).trim(),
      text: typeof record[key] === 'object' ? '' : String(record[key]),
      isDate: key === 'mfgDateIso' || key === 'calibrationDate',
    }));
  return { heading, lines };
}
