import type { AssetInfo, CDM, CdmTest } from '#cdm';

export interface ResultOptions {
  readonly testTime: string;
  readonly location: string;
  readonly status: string;
  readonly technician: string;
  readonly serialNumber: string;
  /** Another seed gives other measured values. */
  readonly seed: number;
}

/** Returns a result with a single test, as its instrument would write it. */
export function oneTestDocument<Test extends CdmTest>(
  {
    type,
    label,
    configuration,
    data,
  }: Pick<Test, 'type' | 'label' | 'configuration'> & { data: Test['results']['data'] },
  options: Partial<ResultOptions>,
): CDM<Test> {
  const {
    testTime = '2026-12-17T10:15:42',
    location = 'EG-0412 F12',
    status = 'pass',
    technician = 'T-2207',
    serialNumber = 'DM-30211',
  } = options;
  const assetInfo: AssetInfo = {
    assetType: 'Platform',
    model: 'DM-P1',
    uniqueId: serialNumber,
    serialNo: serialNumber,
    swVersion: '4.1.0',
    calibrationDate: '2026-03-02',
  };
  const test = {
    type,
    label,
    testLocations: [{ label: location }],
    configuration,
    results: { status, testTime, data },
  };
  // All members belong to the same test type, which the compiler no longer knows once they are separate variables.
  return {
    cdmVersion: '2.2',
    assetInfo,
    workflow: { techInfo: { techId: technician } },
    tests: [test as CdmTest as Test],
  };
}
