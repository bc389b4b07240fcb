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
/** Both ends belong to a band. */
export const WAVELENGTH_RANGE_OPTIONS = [
  fullBand,
  { key: 'cBand', label: 'C Band', minNm: 1530, maxNm: 1565 },
  { key: 'clBand', label: 'C + L Band', minNm: 1530, maxNm: 1625 },
  { key: 'sclBand', label: 'S + C + L Band', minNm: 1460, maxNm: 1625 },
] as const;

const bandOf = (key: string) => WAVELENGTH_RANGE_OPTIONS.find((band) => band.key === key);

/** As a project stores them. */
export type SavedWavelengthDisplay = {
  [Key in keyof WavelengthDisplaySettings]?: WavelengthDisplaySettings[Key] | null;
};

export const resolveWavelengthDisplaySettings = (saved?: SavedWavelengthDisplay | null): WavelengthDisplaySettings => ({
  wavelengthRangeKey: saved?.wavelengthRangeKey ?? DEFAULT_WAVELENGTH_RANGE_KEY,
  wavelengthIncrementNm: saved?.wavelengthIncrementNm ?? DEFAULT_WAVELENGTH_INCREMENT_NM,
});

/** A part of the band can be chosen only where the whole band was measured. */
export const shouldShowRangeControl = (displayWavelengthBand: unknown) => displayWavelengthBand === 'Full';

/** An instrument that was set to a step of its own keeps it. */
export const shouldShowIncrementControl = (wavelengthIncrNm: unknown) =>
  wavelengthIncrNm === undefined || wavelengthIncrNm === null || wavelengthIncrNm === 0 || wavelengthIncrNm === 1;

interface SpectralRow {
  wavelengthNm?: number;
}
type MeasuredRow<Row> = Row & { wavelengthNm: number };

/** The chart draws every row of the band, the table steps through them. */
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

/** No instrument measures as finely: every row is shown. */
const MAX_STEPS = 1e6;

/** The row nearest to each step from the lowest wavelength on; the lower one when two are as near. */
function everyStep<Row>(rows: readonly MeasuredRow<Row>[], stepNm: number): Row[] {
  const sorted = [...rows].sort((one, other) => one.wavelengthNm - other.wavelengthNm);
  const firstNm = sorted[0]?.wavelengthNm ?? 0;
  const lastNm = sorted.at(-1)?.wavelengthNm ?? -1; // without rows there are no steps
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

/** The part of a test's band that its project shows, and which settings of the project the test leaves to it. */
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

/** Leaves in a report's own copy of a document only what the views show, and says what that is. */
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
