import type { CDM } from './document.ts';
import type { ApRow, CdRow, WavelengthDisplaySummary } from './results/dispersion.ts';

/** Which wavelengths of attenuation profiles and chromatic dispersion a project shows. */
export interface WavelengthDisplaySettings {
  /** Key of a band. */
  wavelengthRangeKey: string;
  wavelengthIncrementNm: number;
}

export const DEFAULT_WAVELENGTH_RANGE_KEY = 'full';
export const DEFAULT_WAVELENGTH_INCREMENT_NM = 1;
export const MIN_WAVELENGTH_INCREMENT_NM = 1;
export const MAX_WAVELENGTH_INCREMENT_NM = 50;

const fullBand = { key: 'full', label: 'Full Band', minNm: 1260, maxNm: 1640 };
/** A band includes its limits. */
export const WAVELENGTH_RANGE_OPTIONS = [
  fullBand,
  { key: 'cBand', label: 'C Band', minNm: 1530, maxNm: 1565 },
  { key: 'clBand', label: 'C + L Band', minNm: 1530, maxNm: 1625 },
  { key: 'sclBand', label: 'S + C + L Band', minNm: 1460, maxNm: 1625 },
] as const;

const bandOf = (key: string) => WAVELENGTH_RANGE_OPTIONS.find((band) => band.key === key);

/** The settings as a project stores them. */
export type SavedWavelengthDisplay = {
  [Key in keyof WavelengthDisplaySettings]?: WavelengthDisplaySettings[Key] | null;
};

export const resolveWavelengthDisplaySettings = (saved?: SavedWavelengthDisplay | null): WavelengthDisplaySettings => ({
  wavelengthRangeKey: saved?.wavelengthRangeKey ?? DEFAULT_WAVELENGTH_RANGE_KEY,
  wavelengthIncrementNm: saved?.wavelengthIncrementNm ?? DEFAULT_WAVELENGTH_INCREMENT_NM,
});

/** The user can choose a part of the band only when the whole band was measured. */
export const shouldShowRangeControl = (displayWavelengthBand: unknown) => displayWavelengthBand === 'Full';

/** The user can choose an increment unless the instrument was set to one of its own. */
export const shouldShowIncrementControl = (wavelengthIncrNm: unknown) =>
  wavelengthIncrNm === undefined || wavelengthIncrNm === null || wavelengthIncrNm === 0 || wavelengthIncrNm === 1;

interface SpectralRow {
  wavelengthNm?: number;
}
type MeasuredRow<Row> = Row & { wavelengthNm: number };

/** Returns the rows of the band: all for the chart, and one for each increment for the table. */
export function computeWavelengthDisplayData<Row extends SpectralRow>(
  rows: readonly Row[],
  settings: WavelengthDisplaySettings,
  { showRangeControl, showIncrementControl }: { showRangeControl: boolean; showIncrementControl: boolean },
): { chartRows: Row[]; tableRows: Row[] } {
  const { minNm, maxNm } = (showRangeControl ? bandOf(settings.wavelengthRangeKey) : undefined) ?? fullBand;
  const chartRows = rows.filter(
    (row): row is MeasuredRow<Row> =>
      typeof row.wavelengthNm === 'number' && row.wavelengthNm >= minNm && row.wavelengthNm <= maxNm,
  );
  const stepNm = showIncrementControl ? settings.wavelengthIncrementNm : 0;
  return { chartRows, tableRows: stepNm > 0 ? everyStep(chartRows, stepNm) : chartRows };
}

/** With more steps than this, all rows are shown: no instrument measures that finely. */
const MAX_STEPS = 1e6;

/** Returns the row nearest to each step from the lowest wavelength on, and the lower one of two equally near rows. */
function everyStep<Row>(rows: readonly MeasuredRow<Row>[], stepNm: number): Row[] {
  const sorted = [...rows].sort((one, other) => one.wavelengthNm - other.wavelengthNm);
  const firstNm = sorted[0]?.wavelengthNm ?? 0;
  const lastNm = sorted.at(-1)?.wavelengthNm ?? -1; // -1 ends the loop at once when there are no rows
  if ((lastNm - firstNm) / stepNm > MAX_STEPS) return sorted;
  const picked: Row[] = [];
  let nearest = 0;
  for (let targetNm = firstNm; targetNm <= lastNm; targetNm += stepNm) {
    const distance = (index: number) => Math.abs((sorted[index]?.wavelengthNm ?? Infinity) - targetNm);
    for (let next = nearest + 1; next < sorted.length && distance(next) <= distance(nearest); next++)
      if (distance(next) < distance(nearest)) nearest = next;
    const row = sorted[nearest]!;
    if (row !== picked.at(-1)) picked.push(row);
  }
  return picked;
}

/** Returns the rows of a test that a project shows, and which settings of the project apply to the test. */
export function displayedBand<Row extends SpectralRow>(
  rows: readonly Row[],
  test: { displayWavelengthBand?: string; wavelengthIncrNm?: number } | undefined,
  saved?: SavedWavelengthDisplay | null,
) {
  const settings = resolveWavelengthDisplaySettings(saved);
  const { wavelengthRangeKey: key, wavelengthIncrementNm: incrementNm } = settings;
  const showRangeControl = shouldShowRangeControl(test?.displayWavelengthBand);
  const showIncrementControl = shouldShowIncrementControl(test?.wavelengthIncrNm);
  const summary: WavelengthDisplaySummary = {
    ...(showRangeControl && { rangeLabel: bandOf(key)?.label ?? key }),
    ...(showIncrementControl && { incrementNm }),
  };
  const controls = { showRangeControl, showIncrementControl };
  return { ...settings, ...controls, ...computeWavelengthDisplayData(rows, settings, controls), summary };
}

/** Removes the rows that the views don't show, and adds a summary. Changes the document, so pass a copy. */
export function applyWavelengthDisplaySettingsToCdm(cdm: CDM, projectSettings?: SavedWavelengthDisplay): void {
  const [test] = cdm.tests;
  if (test.type !== 'ap' && test.type !== 'cd') return;
  const data: { measuredResults?: (ApRow | CdRow)[] } & typeof test.results.data = test.results.data;
  if (!data?.measuredResults) return;
  const { chartRows, tableRows, summary } = displayedBand(data.measuredResults, test.configuration, projectSettings);
  data.measuredResults = chartRows;
  data.displayMeasuredResults = tableRows;
  data.wavelengthDisplaySummary = summary;
}
