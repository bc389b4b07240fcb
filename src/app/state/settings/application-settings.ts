import { builtInProfiles } from '#bridge/built-in-profiles';
import type { AppSettings, LevelUnits, StoredDistanceUnit } from '#bridge/db';

/** The settings as the screens use them. Values from older versions are converted, and missing ones have defaults. */
export interface ApplicationSettings extends AppSettings {
  language: string;
  defaultLevelUnits: LevelUnits;
  defaultDistanceUnits: StoredDistanceUnit;
  projectProfiles: AppSettings['projectProfiles'] & {};
  autoUpdateEnabled: boolean;
}

export const firstRunSettings = {
  language: 'en',
  defaultLevelUnits: 'dBm',
  defaultDistanceUnits: 'km',
  theme: 'light',
  splitViewOrientation: 'horizontal',
  splitViewPositionExpanded: 80,
  splitViewPositionNormal: 20,
  projectProfiles: builtInProfiles,
} as const satisfies AppSettings;

/** Older versions stored one of these words as the language. */
const languages: Readonly<Record<string, string>> = {
  english: 'en',
  spanish: 'es',
  french: 'fr',
  german: 'de',
  italian: 'it',
};
const distanceUnits: Readonly<Record<string, StoredDistanceUnit>> = {
  kilometers: 'km',
  km: 'km',
  meters: 'meter',
  meter: 'meter',
  feet: 'feet',
};

export function readSettings(stored: AppSettings): ApplicationSettings {
  const language = stored.language || firstRunSettings.language;
  const units = (stored.defaultDistanceUnits || stored.distanceUnits || '').toLowerCase();
  return {
    ...stored,
    language: languages[language.toLowerCase()] ?? language,
    defaultLevelUnits: (stored.defaultLevelUnits || stored.opticalLevelUnits) === 'Watts' ? 'Watts' : 'dBm',
    defaultDistanceUnits: distanceUnits[units] ?? firstRunSettings.defaultDistanceUnits,
    projectProfiles: stored.projectProfiles ?? [],
    autoUpdateEnabled: stored.autoUpdateEnabled ?? true,
  };
}
