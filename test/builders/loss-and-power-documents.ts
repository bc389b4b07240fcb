/*
 * Builds results for three kinds of light measurement: loss by wavelength, power by wavelength and
 * power by fibre of an MPO connector. Each builder draws its values from the seed and passes them
 * to `oneTestDocument`, which adds the instrument, place and time. Only the power meter derives
 * its verdicts from the values; the other two write a fixed pass for each measurement.
 */
import type { OpticalLossTest, OpticalPowerMpoTest, PowerMeterTest } from '#cdm';
import { randomNumbers } from './fiber-link.ts';
import { oneTestDocument, type ResultOptions } from './one-test-document.ts';

const wavelengthsNm = [1310, 1490, 1550, 1625];
const db = (value: number) => Number(value.toFixed(3));

export function opticalLossDocument(options: Partial<ResultOptions> = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const limits = wavelengthsNm.map((wavelength) => ({ wavelength, lowerLimit: 0, upperLimit: 12 }));
  // Losses run from 8.4 to 11.4 dB, which stays under the upper limit of 12 and so agrees with the
  // fixed pass.
  const measuredResults = wavelengthsNm.map((wavelength) => ({
    wavelength,
    loss: db(8.4 + random() * 3),
    testStatus: 'pass',
    referencePower: db(-3 - random()),
    referencePowerTime: '2026-12-17T08:05:09',
    modulation: 'CW',
  }));
  const configuration = { alarmsMode: 'On', autoLambdaEnabled: true, limits };
  const data = { measuredResults, autoLambdaDetected: 1550 };
  return oneTestDocument<OpticalLossTest>({ type: 'opticalloss', label: 'Loss', configuration, data }, options);
}

export function powerMeterDocument(options: Partial<ResultOptions> = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const limits = { lowerThresholddBm: -25, upperThresholddBm: -8 };
  const measuredResults = wavelengthsNm.map((wavelengthNm) => {
    // Values run from -12 down to -26 dBm. They can fall below the lower threshold of -25 but
    // never reach the upper one of -8, so one comparison is enough.
    const absolutePowerdBm = db(-12 - random() * 14);
    const withinLimits = absolutePowerdBm >= limits.lowerThresholddBm;
    // The relative power refers to -3 dBm. Picowatts come from milliwatts: -20 dBm is 0.01 mW, or
    // 1e7 pW.
    return {
      wavelengthNm,
      absoluteTestStatus: withinLimits ? 'pass' : 'fail',
      relativePowerdB: db(absolutePowerdBm + 3),
      absolutePowerdBm,
      absolutePowerpW: 10 ** (absolutePowerdBm / 10) * 1e9,
      modulation: wavelengthNm === 1490 ? '2 kHz' : 'CW',
    };
  });
  const failed = measuredResults.some(({ absoluteTestStatus }) => absoluteTestStatus === 'fail');
  const configuration = {
    alarmsMode: 'On',
    measurementMode: 'Absolute',
    powerMeterType: 'Standard',
    autoLambdaEnable: false,
    powerUnit: 'dBm',
    setup: wavelengthsNm.map((wavelengthNm) => ({ wavelengthNm, ...limits })),
  };
  // One failed wavelength fails the whole test, unless the caller gives a `status`, which wins
  // because it is spread last.
  return oneTestDocument<PowerMeterTest>(
    { type: 'powermeter', label: 'Power', configuration, data: { measuredResults } },
    { status: failed ? 'fail' : 'pass', ...options },
  );
}

export function opticalPowerMpoDocument(options: Partial<ResultOptions> = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const optical = Array.from({ length: 12 }, (_, fiber) => ({
    fiberNumber: fiber + 1,
    power: db(-6 - random() * 2),
    powerTestStatus: 'pass',
    signalStatus: 'ok',
  }));
  return oneTestDocument<OpticalPowerMpoTest>(
    { type: 'opticalpowermpo', label: 'MPO Power', configuration: {}, data: { optical } },
    options,
  );
}
