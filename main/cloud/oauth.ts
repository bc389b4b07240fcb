import type { NimbrelInstance } from '#bridge/cloud';
import type { CloudSettings } from '../build-settings.ts';

/** A server, and how the program is registered there. */
export type Server = NimbrelInstance & Pick<CloudSettings, 'clientId' | 'clientSecret'>;

/** The servers of the service. The address of the last one comes from the user. */
export const nimbrelInstances = ({
  unitedStates,
  europe,
  clientId,
  clientSecret,
}: CloudSettings): readonly Server[] => [
  { instanceName: 'United States', instanceUrl: unitedStates, clientId, clientSecret },
  { instanceName: 'Europe', instanceUrl: europe, clientId, clientSecret },
  { instanceName: 'Custom', instanceUrl: '', clientId, clientSecret },
];

/**
 * Returns the server with this address. With `completeCustom`, it can also be one that the user has entered, but only
 * with an encrypted connection or on this computer.
 */
export function getNimbrelInstance(
  instances: readonly Server[],
  url: string,
  completeCustom = true,
): Server | undefined {
  if (!url) return undefined;
  const knownServer = instances.find(({ instanceUrl }) => instanceUrl === url);
  const customServer = instances.find(({ instanceName }) => instanceName === 'Custom');
  if (knownServer || !customServer || !completeCustom) return knownServer;
  const address = URL.parse(url);
  return address && isPrivate(address) ? { ...customServer, instanceUrl: address.origin } : undefined;
}

const isPrivate = ({ protocol, hostname }: URL) =>
  protocol === 'https:' || (protocol === 'http:' && ['localhost', '127.0.0.1', '[::1]'].includes(hostname));

/** The path to which the service sends the user's browser after the login, with a code in the query. */
export const REDIRECT_PATH = '/appmain/oauthx';
const redirectTo = ({ instanceUrl }: Server) => instanceUrl + REDIRECT_PATH;

// The service expects the parameters of these queries in exactly this order and form.
export const getAuthCodeUrl = (server: Server, state: string, redirectUrl = redirectTo(server)) =>
  `${server.instanceUrl}/oauth/authorize?response_type=code&client_id=${server.clientId}` +
  `&redirect_uri=${encodeURI(redirectUrl)}&state=${state}`;

export const getAuthTokenUrl = (server: Server, code: string, redirectUrl = redirectTo(server)) =>
  `${server.instanceUrl}/oauth/token?grant_type=authorization_code&client_id=${server.clientId}` +
  `&client_secret=${server.clientSecret}&code=${encodeURIComponent(code)}&redirect_uri=${encodeURI(redirectUrl)}`;

export const getAuthRefreshUrl = (server: Server, refreshToken: string) =>
  `${server.instanceUrl}/oauth/token?grant_type=refresh_token&client_id=${server.clientId}` +
  `&client_secret=${server.clientSecret}&refresh_token=${encodeURIComponent(refreshToken)}`;
