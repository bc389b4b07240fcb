import type { AppSettings, ProjectProfile, ProjectSettings } from '#bridge/db';

const LEVELS = 10;
const profile = (name: string, ...levels: string[]): ProjectProfile => ({
  name,
  levels: Array.from({ length: LEVELS }, (_, at) => levels[at] ?? ''),
});

export const builtInProfiles: readonly ProjectProfile[] = [
  profile('None'),
  profile('JBX', 'Project', 'Job', 'Task'),
  profile('Default', 'Project', ...Array.from({ length: LEVELS - 1 }, (_, at) => `Level ${at + 1}`)),
  profile('Enterprise', 'Project', 'Site', 'Building', 'Floor', 'Room', 'Rack', 'Panel'),
];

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

/** There is always one project, so that a first import has a place to go. */
export const firstProject: { name: string; settings: ProjectSettings } = {
  name: 'My project',
  settings: { levelUnits: 'dBm', distanceUnits: 'km', profile: builtInProfiles[0] },
};
