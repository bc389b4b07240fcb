export interface UpdateChannel {
  channel: 'alpha' | 'beta' | 'latest';
  folder: string;
}

/** A preview follows its own channel. */
export function updateChannel(version: string): UpdateChannel {
  if (version.includes('-alpha')) return { channel: 'alpha', folder: 'alpha' };
  if (version.includes('-beta')) return { channel: 'beta', folder: 'beta' };
  return { channel: 'latest', folder: 'stable' };
}

const endings: Partial<Record<NodeJS.Platform, string>> = { win32: '.yml', darwin: '-mac.yml' };

/** The file that names the newest version for this system. */
export const manifestName = (channel: string, platform = process.platform) =>
  `${channel}${endings[platform] ?? '-linux.yml'}`;
