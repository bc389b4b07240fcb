import {
  formatLength,
  formatNumber,
  type AttenuationProfileTest,
  type CDM,
  type ChromaticDispersionTest,
  type PmdTest,
  type SpectralConfiguration,
  type WavelengthDisplaySummary,
} from '#cdm';
import { line, lines, type CsvUnits } from './lines.ts';

const fact = (label: string, value: unknown, unit = '') => `${label}: ${String(value ?? '--')}${unit}\n`;

/** Lists the wavelengths that the project shows: `applyWavelengthDisplaySettingsToCdm` has removed the others. */
export function apBlock({ tests: [{ configuration, results }] }: CDM<AttenuationProfileTest>, units: CsvUnits): string {
  const rows = results.data.displayMeasuredResults ?? results.data.measuredResults;
  if (!rows?.length) return 'No AP measurement data available\n';
  return (
    '=== Attenuation Profile Test Results ===\n' +
    fiberFacts(configuration, units) +
    fact('Acquisition Range', results.data.acquisitionRangeNm) +
    fact('Acquisition Band', configuration?.acquisitionBand) +
    fact('BBS Type', results.data.apReference?.bbsType) +
    fact('Reference Time', results.data.apReference?.referenceTime) +
    displayFacts(results.data.wavelengthDisplaySummary) +
    `\n=== Wavelength Measurements ===\n${storedFields(rows)}`
  );
}

/** Lists the wavelengths that the project shows, like `apBlock`. */
export function cdBlock(
  { tests: [{ configuration, results }] }: CDM<ChromaticDispersionTest>,
  units: CsvUnits,
): string {
  const rows = results.data.displayMeasuredResults ?? results.data.measuredResults;
  if (!rows?.length) return 'No CD measurement data available\n';
  return (
    '=== Chromatic Dispersion Test Results ===\n' +
    fiberFacts(configuration, units) +
    fact('Zero Dispersion Wavelength', results.data.zeroDispersionWavelengthNm, ' nm') +
    fact('Zero Dispersion Slope', results.data.zeroDispersionSlopePsPerNmNmKm, ' ps/nm²·km') +
    fact('Acquisition Band', configuration?.acquisitionBand) +
    fact('TX Interface', configuration?.alarmThresholds?.txInterface) +
    displayFacts(results.data.wavelengthDisplaySummary) +
    `\n=== Wavelength Measurements ===\n${storedFields(rows)}`
  );
}

export function pmdBlock({ tests: [{ configuration, results }] }: CDM<PmdTest>, units: CsvUnits): string {
  if (!results.data.measuredResults?.length) return 'No PMD measurement data available\n';
  return (
    '=== Polarization Mode Dispersion Test Results ===\n' +
    fiberFacts(configuration, units) +
    fact('Acquisition Range', results.data.acquisitionRangeNm) +
    fact('Analysis Measurement Range', results.data.analysisMeasurementRangeNm) +
    fact('Acquisition Band', configuration?.acquisitionBand) +
    fact('TX Interface', configuration?.alarmThresholds?.txInterface) +
    '\n=== PMD Measurements ===\n' +
    'Sweep Date/Time, PMD Delay (ps), PMD Coefficient (ps/√km), PMD Delay - 2nd Order (ps/nm), PMD Coefficient - 2nd Order (ps/nm·km)\n' +
    lines(results.data.measuredResults, (sweep) =>
      line(
        sweep.sweepDateTime,
        measuredText(sweep.firstOrderDelayPs, 3),
        measuredText(sweep.firstOrderCoeffPsPerSqrtKm, 3),
        measuredText(sweep.secondOrderDelayPsPerNm, 3),
        measuredText(sweep.secondOrderCoeffPsPerNmKm, 5),
      ),
    )
  );
}

const measuredText = (value: unknown, decimals: number) =>
  typeof value === 'number' ? formatNumber(value, decimals) : value;

const fiberFacts = (configuration: SpectralConfiguration | undefined, { distance }: CsvUnits) =>
  fact('Location A', configuration?.fiber?.locationA) +
  fact('Location B', configuration?.fiber?.locationB) +
  fact('Cable ID', configuration?.fiber?.cableId) +
  fact('Fiber Length', formatLength(configuration?.fiberLengthM || undefined, distance));

const displayFacts = ({ rangeLabel, incrementNm }: WavelengthDisplaySummary = {}) =>
  (rangeLabel ? fact('Displayed Wavelength Range', rangeLabel) : '') +
  (incrementNm ? fact('Displayed Wavelength Increment', incrementNm, ' nm') : '');

/** Returns a table with a column for each stored field, titled with its name. Each line ends with an empty cell. */
function storedFields(rows: readonly object[]): string {
  const titles = [...new Set(rows.flatMap(Object.keys))];
  const cells = (row: object) => titles.map((title) => (row as Readonly<Record<string, unknown>>)[title]);
  return line(...titles, '') + lines(rows, (row) => line(...cells(row), ''));
}
