import { inject } from '@angular/core';
import { GlobalSettingsService } from '../state/global-settings.service.ts';

/** Returns the units that the user can choose, with the values to store. Call it where `inject` works. */
export function unitChoices() {
  const { getDistanceUnitList, getLevelUnitList } = inject(GlobalSettingsService);
  const asChoice = ({ name, value }: { name: string; value: string }) => ({ text: name, value });
  return { distances: getDistanceUnitList().map(asChoice), levels: getLevelUnitList().map(asChoice) };
}
