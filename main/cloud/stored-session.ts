import type { StoredCloudSession } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { takeTurns } from '#kit/work/in-turn';
import type { Log } from '../log.ts';
import type { Projects } from '../projects/database.ts';
import type { Secrets } from '../settings/secrets.ts';
import type { Session, StoredSession } from './session.ts';

export function storedSession(projects: Promise<Projects>, secrets: Secrets, log: Log): StoredSession {
  /** Writes one login after the other, so that the last one stays. */
  const inTurn = takeTurns();

  async function read(): Promise<Session | undefined> {
    const stored = await (await projects).members.getAppSettings();
    if (isRefused(stored) || !stored.nbAccess) return undefined;
    const { host, accessExpiry, ...sealed } = stored.nbAccess;
    const accessToken = await secrets.open(sealed.accessToken);
    const refreshToken = sealed.refreshToken && (await secrets.open(sealed.refreshToken));
    return accessToken === undefined ? undefined : { host, accessToken, accessExpiry, refreshToken };
  }

  async function seal({ host, accessExpiry, ...plain }: Session): Promise<StoredCloudSession | null> {
    const accessToken = await secrets.seal(plain.accessToken);
    const refreshToken = plain.refreshToken && (await secrets.seal(plain.refreshToken));
    return accessToken === undefined ? null : { host, accessToken, accessExpiry, refreshToken };
  }

  async function write(session: Session | undefined): Promise<boolean> {
    const nbAccess = session ? await seal(session) : null;
    const reply = await (await projects).members.setAppSettings({ nbAccess });
    return !isRefused(reply) && (!session || nbAccess !== null);
  }

  const logFailure = (error: unknown) => void log.error('[Cloud] The login could not be read or kept:', error);
  return {
    read: () => read().catch(logFailure),
    write: (session) =>
      inTurn(() => write(session)).catch((error) => {
        logFailure(error);
        return false;
      }),
    settled: () => inTurn(async () => {}),
  };
}
