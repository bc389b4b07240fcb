import { length, measurementGroup, number, text } from './build-columns.ts';

const data = 'tests[0].results.data';
const configuration = 'tests[0].configuration';

const lengthM = length('lengthM', 'Length', `${configuration}.fiberLengthM`, { transform: 'enteredLengthM' });
const setup = [
  text('acquisitionBand', 'Band', `${configuration}.acquisitionBand`),
  text('cableId', 'Cable', `${configuration}.fiber.cableId`),
  text('fiberId', 'Fiber', `${configuration}.fiber.fiberId || ${configuration}.fiber.number`),
  text('locationA', 'Location A', `${configuration}.fiber.locationA`),
  text('locationB', 'Location B', `${configuration}.fiber.locationB`),
];

export const chromaticDispersionColumns = measurementGroup(
  'cd',
  [
    lengthM,
    number('dispersion1550', 'Dispersion at 1550 nm (ps/nm)', `${data}.measuredResults`, {
      transform: 'dispersionAt1550',
    }),
    number('coefficient1550', 'Coefficient at 1550 nm (ps/(nm·km))', `${data}.measuredResults`, {
      transform: 'dispersionCoefficientAt1550',
    }),
    number('zeroDispersionWavelengthNm', 'Zero Dispersion (nm)', `${data}.zeroDispersionWavelengthNm`),
    number('zeroDispersionSlope', 'Zero Dispersion Slope (ps/(nm²·km))', `${data}.zeroDispersionSlopePsPerNmNmKm`, {
      decimals: 3,
    }),
  ],
  setup,
);

const sweep = `${data}.measuredResults[0]`;

export const pmdColumns = measurementGroup(
  'pmd',
  [
    lengthM,
    number('pmdDelay', 'PMD Delay (ps)', `${sweep}.firstOrderDelayPs`, { decimals: 3 }),
    number('pmdCoefficient', 'PMD Coefficient (ps/√km)', `${sweep}.firstOrderCoeffPsPerSqrtKm`, { decimals: 3 }),
  ],
  [
    number('secondOrderDelay', '2nd Order Delay (ps/nm)', `${sweep}.secondOrderDelayPsPerNm`, { decimals: 3 }),
    number('secondOrderCoefficient', '2nd Order Coefficient (ps/(nm·km))', `${sweep}.secondOrderCoeffPsPerNmKm`, {
      decimals: 5, // the coefficient of a long fibre is below 0.001
    }),
    ...setup,
  ],
);

export const attenuationProfileColumns = measurementGroup(
  'ap',
  [
    lengthM,
    number('attenuation1550', 'Attenuation at 1550 nm (dB/km)', `${data}.measuredResults`, {
      decimals: 3,
      transform: 'attenuationAt1550',
    }),
    number('totalLoss1550', 'Loss at 1550 nm (dB)', `${data}.measuredResults`, { transform: 'totalLossAt1550' }),
  ],
  setup,
);
