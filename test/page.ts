import { setTimeout as wait } from 'node:timers/promises';
import type { Protocol } from 'devtools-protocol';
import type { MainWindow } from '../main/window/main-window.ts';
import { keyStrokes } from './keys.ts';

/** The name that a screen reader says, or an expression that matches a part of it. */
type Name = string | RegExp;
interface Point {
  x: number;
  y: number;
}

const isDrawn = `performance.getEntriesByName('first-contentful-paint').length > 0`;
const MAX_WAIT_MS = 60_000; // other programs may keep the machine busy

/** How long a person holds the mouse button in a click. A control that moves away meanwhile misses the click. */
const HOLD_MS = 100;

/**
 * Operates a window like a user does. Elements are found by the roles and names that the page gives them. Each action
 * waits until it is possible.
 */
export class Page {
  private readonly window: MainWindow;

  constructor(window: MainWindow) {
    this.window = window;
  }

  async click(
    role: string,
    name: Name,
    { button = 'left', count = 1 }: { button?: 'left' | 'right'; count?: number } = {},
  ) {
    const at = await this.pointAt(role, name);
    for (let clickCount = 1; clickCount <= count; clickCount++) {
      await this.mouse('mousePressed', at, { button, clickCount });
      await wait(HOLD_MS);
      await this.mouse('mouseReleased', at, { button, clickCount });
    }
  }

  /** Clicks and presses keys without waiting for the page, like a user whose computer is busy. */
  async clickAndPress(role: string, name: Name, ...keys: readonly string[]) {
    const at = await this.pointAt(role, name);
    const mouse = (['mousePressed', 'mouseReleased'] as const).map((type) =>
      this.mouse(type, at, { button: 'left', clickCount: 1 }),
    );
    const strokes = keys.flatMap(keyStrokes).map((stroke) => this.send('Input.dispatchKeyEvent', stroke));
    await Promise.all([...mouse, ...strokes]);
  }

  /** Makes the processor so many times slower for the page. */
  async slowDown(rate: number) {
    await this.send('Emulation.setCPUThrottlingRate', { rate });
  }

  async pointAt(role: string, name: Name): Promise<Point> {
    const at = await this.placeOf(role, name);
    await this.until('the first picture', () => this.evaluate<boolean>(isDrawn)); // the browser ignores earlier clicks
    await this.mouse('mouseMoved', at);
    return at;
  }

  /** Moves the mouse with its button held, for splitters and drags inside the page. */
  async drag(from: Point, to: Point) {
    await this.mouse('mouseMoved', from);
    await this.mouse('mousePressed', from, { button: 'left', clickCount: 1 });
    for (const step of [0.3, 0.7, 1])
      await this.mouse(
        'mouseMoved',
        { x: from.x + (to.x - from.x) * step, y: from.y + (to.y - from.y) * step },
        { button: 'left' },
      );
    await this.mouse('mouseReleased', to, { button: 'left', clickCount: 1 });
  }

  /** Turns the wheel with the mouse at a point: towards the user, or away from them when `deltaY` is negative. */
  async turnWheel(at: Point, deltaY: number) {
    await this.mouse('mouseWheel', at, { deltaX: 0, deltaY });
  }

  /** Replaces the text of a field. */
  async fill(role: string, name: Name, text: string) {
    await this.click(role, name);
    await this.press('Control+a');
    await this.type(text);
  }

  /** Types into the element that has the focus. */
  async type(text: string) {
    await this.send('Input.insertText', { text });
  }

  /** Presses a key with its modifiers, like `Enter` or `Control+Shift+z`. */
  async press(keys: string) {
    for (const stroke of keyStrokes(keys)) await this.send('Input.dispatchKeyEvent', stroke);
  }

  async dropFiles(paths: readonly string[], role: string, name: Name) {
    const at = await this.placeOf(role, name);
    const data = { items: [], files: [...paths], dragOperationsMask: 1 };
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
      await this.send('Input.dispatchDragEvent', { type, ...at, data });
  }

  /** Chooses these files in the file dialog that `open` opens. */
  async chooseFiles(paths: readonly string[], open: () => Promise<unknown>) {
    await this.send('Page.setInterceptFileChooserDialog', { enabled: true });
    const fileInput = new Promise<number | undefined>((resolve, reject) => {
      const timer = setTimeout(() => reject(new Error('No file dialog was opened')), MAX_WAIT_MS);
      const stop = this.window.devtools.on('Page.fileChooserOpened', ({ backendNodeId }) => {
        stop();
        clearTimeout(timer);
        resolve(backendNodeId);
      });
    });
    const opened = open();
    const backendNodeId = await fileInput;
    await this.send('HeapProfiler.collectGarbage'); // as the browser may do while a real user is choosing
    await this.send('DOM.setFileInputFiles', { files: [...paths], backendNodeId });
    await this.send('Page.setInterceptFileChooserDialog', { enabled: false });
    await opened;
  }

  /** Files that the user saves go to this folder, without a dialog. */
  async saveInto(folder: string) {
    await this.window.devtools.send('Browser.setDownloadBehavior', {
      behavior: 'allow',
      downloadPath: folder,
      eventsEnabled: true,
    });
  }

  /** Waits for a text that the user can read. */
  async see(text: Name, maxWaitMs = MAX_WAIT_MS) {
    await this.until(`the text ${text}`, async () => matches(await this.text(), text, true), maxWaitMs);
  }
  async seeNoMore(text: Name) {
    await this.until(`the text ${text} to go`, async () => !matches(await this.text(), text, true));
  }
  text = (): Promise<string> => this.evaluate('document.body?.innerText ?? ""');

  /** Returns the middle of an element as soon as it exists, and scrolls it into view. */
  placeOf(role: string, name: Name): Promise<Point> {
    return this.until(`${role} ${name}`, async () => {
      for (const backendNodeId of await this.find(role, name)) {
        await this.send('DOM.scrollIntoViewIfNeeded', { backendNodeId }).catch(() => {});
        const { quads } = await this.send('DOM.getContentQuads', { backendNodeId }).catch(() => ({ quads: [] }));
        const [x1, y1, , , x2, y2] = quads[0] ?? [];
        if (x1 !== undefined && y1 !== undefined && x2 !== undefined && y2 !== undefined)
          return { x: (x1 + x2) / 2, y: (y1 + y2) / 2 };
      }
      return undefined;
    });
  }

  /** Returns the elements with this role and name in the accessibility tree, without disabled ones. */
  async find(role: string, name: Name): Promise<number[]> {
    const { root } = await this.send('DOM.getDocument', { depth: 0 });
    const { nodes } = await this.send('Accessibility.queryAXTree', { backendNodeId: root.backendNodeId, role });
    return nodes.flatMap(({ ignored, name: nodeName, properties, backendDOMNodeId }) =>
      !ignored && backendDOMNodeId && matches(String(nodeName?.value ?? ''), name) && !properties?.some(isDisabled)
        ? [backendDOMNodeId]
        : [],
    );
  }

  async evaluate<Result>(expression: string): Promise<Result> {
    const options = { expression, awaitPromise: true, returnByValue: true, userGesture: true };
    const { result, exceptionDetails } = await this.send('Runtime.evaluate', options);
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value as Result;
  }

  async resize(width: number, height: number) {
    await this.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 1, mobile: false });
  }

  async picture(): Promise<Buffer> {
    return Buffer.from((await this.send('Page.captureScreenshot', { format: 'png' })).data, 'base64');
  }

  /** Repeats `attempt` until it returns something. When it never does, the error has the text of the page. */
  async until<Found>(
    what: string,
    attempt: () => Promise<Found>,
    maxWaitMs = MAX_WAIT_MS,
  ): Promise<NonNullable<Found>> {
    const end = Date.now() + maxWaitMs;
    for (;;) {
      let problem: unknown;
      const found = await attempt().catch((error) => {
        problem = error; // the page may be reloading
      });
      if (found) return found;
      if (Date.now() > end) {
        const shown = await this.text().catch(() => 'nothing');
        throw new Error(`Waited in vain for ${what}. The page shows:\n${shown}`, { cause: problem });
      }
      await wait(40);
    }
  }

  /** Loads the page again, as the program does after a change of language. */
  reload = () => this.window.reload();

  private readonly send: MainWindow['devtools']['send'] = (method, params) =>
    this.window.devtools.send(method, params, this.window.session);

  private mouse(
    type: 'mouseMoved' | 'mousePressed' | 'mouseReleased' | 'mouseWheel',
    at: Point,
    more: { button?: 'left' | 'right'; clickCount?: number; deltaX?: number; deltaY?: number } = {},
  ) {
    return this.send('Input.dispatchMouseEvent', { type, ...at, ...more });
  }
}

const isDisabled = ({ name, value }: Protocol.Accessibility.AXProperty) => name === 'disabled' && value.value === true;

function matches(text: string, wanted: Name, partly = false): boolean {
  if (typeof wanted !== 'string') return wanted.test(text);
  return partly ? text.includes(wanted) : text.trim() === wanted;
}
