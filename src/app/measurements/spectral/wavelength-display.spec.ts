import { signal } from '@angular/core';
import type { ProjectTreeNode } from '#bridge/db';
import { WavelengthDisplaySettingsPersister } from './wavelength-display.ts';

const project = (id: string, wavelengthIncrementNm?: number) =>
  ({ id, settings: { wavelengthIncrementNm } }) as unknown as ProjectTreeNode;

it('shows a choice at once, and saves it once, in the project in which it was made', () => {
  vi.useFakeTimers();
  const getActiveProject = signal<ProjectTreeNode | undefined>(project('ring', 2));
  const saveProjectSettings = vi.fn(async () => undefined);
  const display = new WavelengthDisplaySettingsPersister({ getActiveProject, saveProjectSettings });

  display.schedule({ wavelengthIncrementNm: 5 });
  display.schedule({ wavelengthRangeKey: 'cBand' });
  expect(display.settings()).toEqual({ wavelengthIncrementNm: 5, wavelengthRangeKey: 'cBand' });
  getActiveProject.set(project('tower', 7));
  expect(display.settings()).toEqual({ wavelengthIncrementNm: 7 });
  vi.advanceTimersByTime(400);

  display.schedule({ wavelengthIncrementNm: 8 });
  getActiveProject.set(project('ring', 5));
  display.schedule({ wavelengthIncrementNm: 9 });
  display.destroy();
  const saved = (id: string, settings: object) => [expect.objectContaining({ id }), { settings }];
  expect(saveProjectSettings.mock.calls).toEqual([
    saved('ring', { wavelengthIncrementNm: 5, wavelengthRangeKey: 'cBand' }),
    saved('tower', { wavelengthIncrementNm: 8 }),
    saved('ring', { wavelengthIncrementNm: 9 }),
  ]);
  vi.useRealTimers();
});
