import { BRIDGE_PATH } from '#bridge/messages';
import type { Protocol } from 'devtools-protocol';
import { cloudPatterns, passResponse } from './cloud-responses.ts';
import type { DevTools } from './devtools.ts';
import type { OfferedFiles } from './offered-files.ts';
import type { PageBridge } from './page-bridge.ts';
import { DEVELOPMENT_ORIGIN, fulfil, readPage } from './pages.ts';
import type { Popups } from './popups.ts';

interface Site {
  origin: string;
  mainFrame: string;
  pages: string;
  bridge: PageBridge;
  files: OfferedFiles;
  popups: Popups;
  cloudHost?: string;
}
type Paused = Protocol.Fetch.RequestPausedEvent;

/** Answers what our page asks of its own origin, and keeps it from leaving. Popups go where they like. */
export function answerRequests(devtools: DevTools, site: Site) {
  devtools.on('Fetch.requestPaused', (paused) => {
    const { origin } = new URL(paused.request.url);
    const isResponse = paused.responseStatusCode !== undefined || paused.responseErrorReason !== undefined;
    if (isResponse) passResponse(devtools, paused, site.cloudHost ?? '');
    else if (origin === site.origin) void answerOurs(devtools, site, paused);
    else answerOthers(devtools, site, paused);
  });
  devtools.tell('Fetch.enable', { patterns: [{ urlPattern: '*' }, ...cloudPatterns(site.cloudHost)] });
}

async function answerOurs(devtools: DevTools, site: Site, paused: Paused) {
  const { origin, mainFrame, pages, bridge, files, cloudHost } = site;
  const { requestId, request, frameId } = paused;
  const { pathname } = new URL(request.url);
  const offered = files.read(pathname);
  if (pathname.startsWith(BRIDGE_PATH)) {
    const piece = frameId === mainFrame ? bridge.serve(pathname, sentBytes(request)) : undefined;
    fulfil(devtools, requestId, { status: 404, body: Buffer.alloc(0), ...piece, type: 'application/octet-stream' });
  } else if (offered) fulfil(devtools, requestId, await offered, cloudHost);
  else if (origin === DEVELOPMENT_ORIGIN) devtools.tell('Fetch.continueRequest', { requestId });
  else fulfil(devtools, requestId, await readPage(pages, pathname), cloudHost);
}

function answerOthers(devtools: DevTools, site: Site, { requestId, request, frameId = '', resourceType }: Paused) {
  const isDocument = resourceType === 'Document';
  const isPopup = site.popups.has(frameId);
  const login = isDocument && isPopup && loginAnswer(request.url);
  if (login) {
    site.bridge.push('nb-oauth-callback', login);
    devtools.tell('Target.closeTarget', { targetId: frameId });
  }
  // "Aborted" leaves our page standing, other reasons show an error in its place.
  if ((isDocument && frameId === site.mainFrame) || !request.url.startsWith('http'))
    devtools.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
  else devtools.tell('Fetch.continueRequest', { requestId });
}

/** The cloud service ends its login by sending the popup to this address. */
function loginAnswer(address: string): { code: string; state: string } | undefined {
  const { pathname, searchParams } = new URL(address);
  const code = searchParams.get('code');
  return pathname === '/appmain/oauthx' && code ? { code, state: searchParams.get('state') ?? '' } : undefined;
}

const sentBytes = ({ postDataEntries }: Protocol.Network.Request) =>
  postDataEntries && Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')));
