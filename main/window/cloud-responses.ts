import type { Protocol } from 'devtools-protocol';
import type { DevTools } from './devtools.ts';

/** What a page of another origin may do with the answers of the cloud service. */
const allowed = [
  { name: 'access-control-allow-origin', value: '*' },
  { name: 'access-control-allow-methods', value: 'GET, POST, PUT, PATCH, DELETE, OPTIONS' },
  { name: 'access-control-allow-headers', value: 'Content-Type, Authorization, Accept' },
];
const isReplaced = (name: string) => allowed.some((header) => header.name === name.toLowerCase());

export const isHostOf = (address: string, cloudHost: string) => {
  const { hostname } = new URL(address);
  return hostname === cloudHost || hostname.endsWith(`.${cloudHost}`);
};

/** Responses stop at us only from the cloud service. */
export const cloudPatterns = (cloudHost: string | undefined): Protocol.Fetch.RequestPattern[] =>
  cloudHost ? [{ urlPattern: `*${cloudHost}*`, requestStage: 'Response' }] : [];

/** Lets our page read an answer that the cloud service meant for its own pages only. */
export function passResponse(devtools: DevTools, paused: Protocol.Fetch.RequestPausedEvent, cloudHost: string) {
  const { requestId, request, responseStatusCode: responseCode, responseHeaders = [] } = paused;
  if (!responseCode || !isHostOf(request.url, cloudHost)) return devtools.tell('Fetch.continueRequest', { requestId });
  const kept = responseHeaders.filter(({ name }) => !isReplaced(name));
  devtools.tell('Fetch.continueResponse', { requestId, responseCode, responseHeaders: [...kept, ...allowed] });
}
