import type { WorkOrderDocument, WorkOrderTest } from '#bridge/jobs';

const bench = { assetType: 'TARNELL', model: 'Tarnell 4' };
const probe = { assetType: 'PAREX 5', model: 'PX-500' };
const meter = { assetType: 'PINDLE', model: 'Pindle 123' };

const template = (typeName: string, ...tests: WorkOrderTest[]): WorkOrderDocument => ({
  cdmVersion: '2.2',
  cdm: [
    {
      workflow: { typeName, template: true },
      tests: tests.map((test, index) => ({ ...test, testPlanIndex: index + 1 })),
    },
  ],
});

/** Templates for jobs. They have no locations to test, since each job gets its own. */
export const exampleTemplates: Readonly<Record<string, WorkOrderDocument>> = {
  'OTDR-with-end-faces.tpl.json': template(
    'OTDR with end faces',
    {
      type: 'OTDR',
      label: 'OTDR 1310 / 1550 nm',
      description: 'From the near end, with a launch cable of 150 m.',
      configuration: {
        otdrSettings: {
          acquisitionMode: 'Manual',
          setup: [1310, 1550].map((wavelengthNm) => ({
            wavelengthNm,
            pulse: '30ns',
            range: '20km',
            resolution: '0.5m',
            averagingTimeSec: 15,
            scatterCoef: wavelengthNm === 1310 ? -79.5 : -81.5,
            refrIndex: 1.468,
          })),
          launchCable: { startDistance: 150, endDistance: 0 },
          alarmThresholds: {
            spliceLossdB: 0.15,
            connectorLossdB: 0.5,
            reflectancedB: -40,
            slopeThresholds: [
              { wavelengthNm: 1310, slopedBkm: 0.4 },
              { wavelengthNm: 1550, slopedBkm: 0.3 },
            ],
          },
        },
      },
      deployableTo: [bench],
    },
    {
      type: 'fiberInspection',
      label: 'End faces',
      description: 'Both ends, cleaned before.',
      configuration: { profileName: 'IEC 61300-3-35 SM UPC', connectorType: 'LC', connectorDefinitionName: 'LC/UPC' },
      deployableTo: [bench, probe],
    },
  ),
  'Tier1-loss.tpl.json': template('Tier 1 loss', {
    type: 'tier1',
    label: 'Tier 1, 1310 / 1550 nm',
    description: 'Loss and length in both directions, after a reference with one jumper.',
    configuration: {
      testStandard: 'TIA-568.3-D',
      testType: 'Loss and length',
      bidirectionalTest: true,
      referenceMethod: '1 jumper',
      referenceConnectorGrade: 'Reference',
      lengthLimit: 500,
      lengthUnit: 'm',
      lossLimits: [
        { wavelength: 1310, upperLimit: 1.3 },
        { wavelength: 1550, upperLimit: 1.2 },
      ],
      cableSettings: { name: 'OS2 loose tube', fiberType: 'OS2', refractiveIndex: 1.468 },
      linkCharacteristics: {
        numberOfConnections: 2,
        lossPerConnection: 0.5,
        numberOfSplices: 1,
        lossPerSplice: 0.1,
        lossCoefficients: [
          { wavelength: 1310, value: 0.4 },
          { wavelength: 1550, value: 0.3 },
        ],
      },
    },
    deployableTo: [bench, meter],
  }),
};
