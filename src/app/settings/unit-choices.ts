import { inject } from '@angular/core';
import { GlobalSettingsService } from '../state/global-settings.service.ts';

/** Units to choose from, with the words that are stored. Call it where `inject` works. */
export function unitChoices() {
  const { getDistanceUnitList, getLevelUnitList } = inject(GlobalSettingsService);
  const asChoice = ({ name, value }: { name: string; value: string }) => ({ text: name, value });
  return { distances: getDistanceUnitList().map(asChoice), levels: getLevelUnitList().map(asChoice) };
}
