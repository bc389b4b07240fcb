import type { DevTools } from './devtools.ts';

/** Windows that our page opened for pages of others, by their main frame. They never get the bridge. */
export type Popups = ReadonlySet<string>;

export function watchPopups(devtools: DevTools): Popups {
  const popups = new Set<string>();
  /** Announced before the new window is. */
  let features: readonly string[] = [];
  devtools.on('Page.windowOpen', ({ windowFeatures }) => (features = windowFeatures));
  devtools.on('Target.attachedToTarget', ({ sessionId, targetInfo: { targetId } }) => {
    popups.add(targetId);
    void resize(devtools, targetId, features);
    devtools.tell('Runtime.runIfWaitingForDebugger', undefined, sessionId);
  });
  devtools.on('Target.detachedFromTarget', ({ targetId }) => void (targetId && popups.delete(targetId)));
  return popups;
}

/** The size given at the browser's start holds for popups too, whatever the page asked for. */
async function resize(devtools: DevTools, targetId: string, features: readonly string[]) {
  const asked = (name: string) => Number(features.find((feature) => feature.startsWith(`${name}=`))?.split('=')[1]);
  const [width, height] = [asked('width'), asked('height')];
  if (!width || !height) return;
  try {
    const { windowId } = await devtools.send('Browser.getWindowForTarget', { targetId });
    await devtools.send('Browser.setWindowBounds', { windowId, bounds: { width, height } });
  } catch {
    // closed meanwhile
  }
}
