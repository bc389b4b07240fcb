import { randomBytes } from 'node:crypto';
import type { Log } from '../log.ts';
import type { MainWindow } from '../window/main-window.ts';
import { getAuthCodeUrl, REDIRECT_PATH, type Server } from './oauth.ts';

/**
 * Shows the login page of the service. Returns the code that can be exchanged for tokens, or undefined when the user
 * closes the page.
 */
export async function askForCode(window: Pick<MainWindow, 'openPopup'>, log: Log, server: Server) {
  const state = randomBytes(32).toString('hex');
  const { origin } = new URL(server.instanceUrl);
  const answer = await window.openPopup(
    getAuthCodeUrl(server, state),
    (address) => address.origin === origin && address.pathname === REDIRECT_PATH && !!address.searchParams.get('code'),
  );
  if (!answer) return undefined;
  if (answer.searchParams.get('state') === state) return answer.searchParams.get('code') ?? undefined;
  log.warn('[Cloud] A login was answered that nobody had asked for');
  return undefined;
}
