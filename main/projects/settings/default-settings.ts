import { builtInProfiles } from '#bridge/built-in-profiles';
import type { AppSettings, ProjectSettings } from '#bridge/db';

export const defaultAppSettings: AppSettings = {
  databaseVersion: 1,
  language: 'en',
  defaultLevelUnits: 'dBm',
  defaultDistanceUnits: 'km',
  theme: 'light',
  splitViewOrientation: 'horizontal',
  splitViewPositionExpanded: 80,
  splitViewPositionNormal: 50,
  projectProfiles: builtInProfiles,
  autoUpdateEnabled: true,
};

/** A new store gets this project, so that a first import has a destination. */
export const firstProject: { name: string; settings: ProjectSettings } = {
  name: 'My project',
  settings: { levelUnits: 'dBm', distanceUnits: 'km', profile: builtInProfiles[0] },
};
