import type { ProjectProfile } from './documents.ts';

/** Every profile has ten levels. The name of an unused level is empty. */
const profile = (name: string, ...levels: string[]): ProjectProfile => ({
  name,
  levels: Array.from({ length: 10 }, (_, level) => levels[level] ?? ''),
});

/** The profiles that a new user can choose from. */
export const builtInProfiles: readonly ProjectProfile[] = [
  profile('None'),
  profile('JBX', 'Project', 'Job', 'Task'),
  profile('Default', 'Project', ...Array.from({ length: 9 }, (_, index) => `Level ${index + 1}`)),
  profile('Enterprise', 'Project', 'Site', 'Building', 'Floor', 'Room', 'Rack', 'Panel'),
];
