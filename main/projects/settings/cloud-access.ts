import type { AppSettings } from '#bridge/db';
import type { Secrets } from '../../settings/secrets.ts';

/** The cloud login holds tokens, so the store has it sealed only. */
export function sealAccess<T extends AppSettings>(settings: T, secrets: Secrets): T {
  const { nbAccess } = settings;
  return nbAccess ? { ...settings, nbAccess: { sealed: secrets.seal(JSON.stringify(nbAccess)) } } : settings;
}

/** A login that was sealed elsewhere counts as logged out; one that an older version stored in clear is taken as it is. */
export function openAccess<T extends AppSettings>(settings: T, secrets: Secrets): T {
  const sealed = settings.nbAccess?.['sealed'];
  if (typeof sealed !== 'string') return settings;
  const opened = secrets.open(sealed);
  return { ...settings, nbAccess: opened === undefined ? null : JSON.parse(opened) };
}
