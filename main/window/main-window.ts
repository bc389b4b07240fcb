import { BRIDGE_PATH } from '#bridge/messages';
import type { Push } from '#bridge/objects';
import type { Protocol } from 'devtools-protocol';
import type { AnswerCall } from './answer-calls.ts';
import type { DevTools } from './devtools.ts';
import { PageBridge } from './page-bridge.ts';
import { DEVELOPMENT_ORIGIN, ORIGIN, servePage, type PageReply } from './pages.ts';
import { startBrowser } from './start-browser.ts';

export interface WindowOptions {
  /** The browser's program. */
  program: string;
  /** Folder of the browser's own data. */
  profile: string;
  /** Folder of the built screens. */
  pages: string;
  visible: boolean;
  size: { width: number; height: number };
  /** Take the screens from `ng serve`. */
  development: boolean;
  answer: AnswerCall;
}

/** The page's own requests go to nobody but us, and its scripts come from nowhere else. */
const policy = [
  "default-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "font-src 'self' data:",
  "worker-src 'self' blob:",
].join('; ');

/** The program's window: a browser in app mode that shows our pages. */
export class MainWindow {
  readonly push: Push = (event, payload) => this.bridge.push(event, payload);
  /** The user closed it, or the browser ended. */
  readonly closed: Promise<void>;
  readonly devtools: DevTools;
  readonly session: string;
  private readonly bridge: PageBridge;
  private readonly targetId: string;

  private constructor(devtools: DevTools, session: string, targetId: string, bridge: PageBridge) {
    this.devtools = devtools;
    this.session = session;
    this.targetId = targetId;
    this.bridge = bridge;
    this.closed = devtools.closed;
  }

  static async open(options: WindowOptions): Promise<MainWindow> {
    const { program, profile, pages, visible, size, development, answer } = options;
    const origin = development ? DEVELOPMENT_ORIGIN : ORIGIN;
    const devtools = startBrowser(program, profile, [
      `--app=${origin}/`,
      `--window-size=${size.width},${size.height}`,
      ...(visible ? [] : ['--headless=new']),
    ]);
    const attached = new Promise<{ session: string; targetId: string }>((resolve, reject) => {
      const stop = devtools.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
        stop();
        resolve({ session: sessionId, targetId: targetInfo.targetId });
      });
      void devtools.closed.then(() => reject(new Error(`The browser could not be started: ${program}`)));
    });
    devtools.tell('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'page' }],
    });
    const { session, targetId } = await attached;
    const bridge = new PageBridge(devtools, session, targetId, [origin], answer);
    devtools.on(
      'Fetch.requestPaused',
      (paused) => void answerRequest(devtools, paused, { origin, pages, targetId, bridge }),
    );
    devtools.tell('Fetch.enable', { patterns: [{ urlPattern: '*' }] });
    devtools.tell('Page.enable', undefined, session);
    devtools.tell('Runtime.runIfWaitingForDebugger', undefined, session);
    // The address given at the start was loaded before anybody could answer it.
    await devtools.send('Page.navigate', { url: `${origin}/` }, session);
    return new MainWindow(devtools, session, targetId, bridge);
  }

  bringToFront() {
    this.devtools.tell('Target.activateTarget', { targetId: this.targetId });
    this.devtools.tell('Page.bringToFront', undefined, this.session);
  }

  async reload() {
    await this.devtools.send('Page.reload', undefined, this.session);
  }

  /** Ends the browser, so that it can still write what its pages stored. */
  async close() {
    this.devtools.tell('Browser.close');
    await this.closed;
  }
}

interface Site {
  origin: string;
  pages: string;
  targetId: string;
  bridge: PageBridge;
}

async function answerRequest(devtools: DevTools, paused: Protocol.Fetch.RequestPausedEvent, site: Site) {
  const { requestId, request, resourceType, frameId } = paused;
  const { origin, pathname } = new URL(request.url);
  if (origin !== site.origin)
    return devtools.tell('Fetch.failRequest', {
      requestId,
      errorReason: resourceType === 'Document' ? 'Aborted' : 'BlockedByClient', // else an error page would replace ours
    });
  if (pathname.startsWith(BRIDGE_PATH)) {
    const piece = frameId === site.targetId ? site.bridge.serve(pathname, sentBytes(request)) : undefined;
    return fulfil(devtools, requestId, {
      type: 'application/octet-stream',
      ...(piece ?? { status: 404, body: Buffer.alloc(0) }),
    });
  }
  if (origin === DEVELOPMENT_ORIGIN) return devtools.tell('Fetch.continueRequest', { requestId });
  fulfil(devtools, requestId, await servePage(site.pages, pathname));
}

const sentBytes = ({ postDataEntries }: Protocol.Network.Request) =>
  postDataEntries && Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')));

function fulfil(devtools: DevTools, requestId: string, { status, type, body }: PageReply) {
  devtools.tell('Fetch.fulfillRequest', {
    requestId,
    responseCode: status,
    responseHeaders: [
      { name: 'Content-Type', value: type },
      { name: 'Content-Security-Policy', value: policy },
      { name: 'Cache-Control', value: 'no-store' },
    ],
    body: Buffer.from(body.buffer, body.byteOffset, body.byteLength).toString('base64'),
  });
}
