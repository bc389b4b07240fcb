import type { AssetInfo } from '#cdm';

/** A platform with two modules and options, and the unit at the other end of the fibre. */
export const equippedInstrument: AssetInfo & { mfgDateIso: string } = {
  assetType: 'Platform',
  manufacturer: 'Demo Instruments',
  model: 'DM-P1',
  uniqueId: 'DM-30211',
  serialNo: 'DM-30211',
  swVersion: '4.1.0',
  mfgDateIso: '2023-04-05',
  calibrationDate: '2026-03-02',
  techId: ' ',
  modulesInfo: [
    { model: 'DM-4-SM', serialNo: 'M-2210', calibrationDate: '2026-02-11' },
    { model: 'DM-7-CD', serialNo: 'M-4471', wavelengths: [1310, 1550] },
  ],
  swOptions: [
    {
      name: 'Bidirectional',
      description: 'Measures from both ends',
      optionLicenseType: 'Subscription',
      expirationDate: '2027-01-31',
    },
  ],
  hwOptions: [{ name: 'Inspection port' }, { name: 'Second battery', optionLicenseType: 'Permanent' }],
  instrumentRemote: {
    model: 'DM-P2',
    serialNo: 'DM-30388',
    modulesInfo: [{ model: 'DM-4-SM', serialNo: 'M-2290' }],
    swOptions: [{ name: 'Remote only' }],
  },
};
