import type { TestContext } from 'node:test';
import type { NimbrelFileStatus } from '#bridge/cloud';
import type { BridgeEvents, Push } from '#bridge/objects';
import { readBuild } from '../../main/build-settings.ts';
import { openCloud } from '../../main/cloud/open-cloud.ts';
import type { Keyring } from '../../main/settings/keyring.ts';
import { openSecrets } from '../../main/settings/secrets.ts';
import { simulatedKeyring } from '../simulated-keyring.ts';
import { openTestProjects } from '../projects.ts';
import { silentHost } from '../silent-host.ts';
import { SimulatedCloud } from './simulated-cloud.ts';

/** Opens the cloud part of the host with a simulated service, and a user who logs in at once. */
export async function openTestCloud(
  t: TestContext,
  { keyring = simulatedKeyring(), silenceMs = 60_000 }: { keyring?: Keyring; silenceMs?: number } = {},
) {
  const service = await new SimulatedCloud().start();
  service.registration = { clientId: 'lumatrace', clientSecret: 'se-cret' };
  t.after(() => service.stop());
  const projects = await openTestProjects(t);
  const user = {
    name: 'anna' as string | undefined, // undefined for a user who closes the login window
    /** How often the user was asked to log in. */
    asked: 0,
    /** Runs before the user answers a request to log in. */
    decides: async () => {},
  };
  const events: { name: keyof BridgeEvents; payload: unknown }[] = [];
  const logged: string[] = [];
  const writeLog = (...parts: readonly unknown[]) => void logged.push(parts.join(' '));
  const window = {
    push: ((name, payload) => void events.push({ name, payload })) as Push,
    bringPopupToFront: () => {},
    clearCookies: async () => {},
    async openPopup(url: string, isAnswer: (address: URL) => boolean) {
      user.asked++;
      await user.decides();
      return user.name ? logIn(user.name, url, isAnswer) : undefined;
    },
  };
  const build = buildFor(service.url, service.registration);
  /** Opens the cloud part again, as the next start of the program does. */
  const open = () => {
    const log = { ...silentHost.log, warn: writeLog, error: writeLog };
    const secrets = openSecrets(keyring);
    const cloud = openCloud({ build, log, secrets, projects: Promise.resolve(projects), window }, silenceMs);
    t.after(() => cloud.closing[0]?.close());
    return cloud.handlers.nimbrel;
  };
  const fileStatuses = () =>
    events.flatMap(({ name, payload }) => (name === 'nimbrelFileStatus' ? [payload as NimbrelFileStatus] : []));
  return { service, projects, user, window, open, fileStatuses, logged, nimbrel: open() };
}

/** Logs in on the login page of a simulated service. Returns the address that it leads back to. */
export async function logIn(user: string, url: string, isAnswer: (address: URL) => boolean) {
  const { headers } = await fetch(`${url}&user=${user}`, { redirect: 'manual' });
  const address = new URL(headers.get('location') ?? url);
  return isAnswer(address) ? address : undefined;
}

/** Returns the build settings of a program that uses this service. */
export const buildFor = (url: string, registration = { clientId: '', clientSecret: '' }) => ({
  ...readBuild(),
  cloud: { unitedStates: url, europe: '', ...registration },
});
