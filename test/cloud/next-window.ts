import type { MainWindow } from '../../main/window/main-window.ts';
import { Page } from '../page.ts';

/** The page of others that the program shows next in a window of its own. */
export function nextWindow(window: MainWindow): Promise<Page> {
  return new Promise((resolve) => {
    const stop = window.devtools.on('Target.attachedToTarget', ({ sessionId }) => {
      stop();
      resolve(new Page(Object.create(window, { session: { value: sessionId } })));
    });
  });
}
