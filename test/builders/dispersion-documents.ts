import type { AttenuationProfileTest, ChromaticDispersionTest, PmdTest, SpectralConfiguration } from '#cdm';
import { randomNumbers } from './fiber-link.ts';
import { oneTestDocument, type ResultOptions } from './one-test-document.ts';

const fiberLengthM = 42386;
const lengthKm = fiberLengthM / 1000;
const configuration: SpectralConfiguration = {
  fiber: { locationA: 'Kirkbrae', locationB: 'Millbank', cableId: 'EG-0412', fiberId: 'F12', number: 12 },
  fiberLengthM,
  acquisitionBand: 'O-L',
  displayWavelengthBand: 'Full',
  wavelengthIncrNm: 1,
  alarmThresholds: { txInterface: '10G' },
};
const wavelengthsNm = Array.from({ length: 381 }, (_, i) => 1260 + i);

/** Attenuation at every nanometre from 1260 to 1640, with the water peak. */
export function attenuationProfileDocument(options: Partial<ResultOptions> = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const measuredResults = wavelengthsNm.map((wavelengthNm) => {
    const scattering = 0.98 * (1000 / wavelengthNm) ** 4;
    const water = 0.06 * Math.exp(-(((wavelengthNm - 1383) / 14) ** 2));
    const bending = 0.004 * Math.exp((wavelengthNm - 1600) / 18);
    const attenuationdBPerKm = scattering + water + bending + 0.016 + random() * 0.001;
    return { wavelengthNm, attenuationdBPerKm, totalLossdB: attenuationdBPerKm * lengthKm };
  });
  const data = {
    measuredResults,
    acquisitionRangeNm: '1260 - 1640',
    apReference: { bbsType: 'Broadband source', referenceTime: '2026-12-17T08:05:09' },
  };
  return oneTestDocument<AttenuationProfileTest>({ type: 'ap', label: 'AP', configuration, data }, options);
}

/** Dispersion by the three-term formula that is usual for standard fibre. */
export function chromaticDispersionDocument(options: Partial<ResultOptions> = {}) {
  const zeroNm = 1312 + randomNumbers(options.seed ?? 1)() * 6;
  const slope = 0.0892;
  const measuredResults = wavelengthsNm.map((wavelengthNm) => {
    const coeffDispersionPsPerNmkm = (slope / 4) * (wavelengthNm - zeroNm ** 4 / wavelengthNm ** 3);
    return {
      wavelengthNm,
      dispersionPsPerNm: coeffDispersionPsPerNmkm * lengthKm,
      coeffDispersionPsPerNmkm,
      slopePsPerNmNmKm: (slope / 4) * (1 + (3 * zeroNm ** 4) / wavelengthNm ** 4),
    };
  });
  const data = { measuredResults, zeroDispersionWavelengthNm: zeroNm, zeroDispersionSlopePsPerNmNmKm: slope };
  return oneTestDocument<ChromaticDispersionTest>({ type: 'cd', label: 'CD', configuration, data }, options);
}

export function pmdDocument({ sweeps = 3, ...options }: Partial<ResultOptions> & { sweeps?: number } = {}) {
  const random = randomNumbers(options.seed ?? 1);
  const measuredResults = Array.from({ length: sweeps }, (_, sweep) => {
    const firstOrderDelayPs = 0.3 + random() * 0.1;
    const secondOrderDelayPsPerNm = 0.02 + random() * 0.01;
    return {
      sweepDateTime: new Date(Date.UTC(2026, 11, 17, 10, sweep)).toISOString(),
      firstOrderDelayPs,
      firstOrderCoeffPsPerSqrtKm: firstOrderDelayPs / Math.sqrt(lengthKm),
      secondOrderDelayPsPerNm,
      secondOrderCoeffPsPerNmKm: secondOrderDelayPsPerNm / lengthKm,
    };
  });
  const data = { measuredResults, acquisitionRangeNm: '1520 - 1640', analysisMeasurementRangeNm: '1530 - 1625' };
  return oneTestDocument<PmdTest>({ type: 'pmd', label: 'PMD', configuration, data }, options);
}
