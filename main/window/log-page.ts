import type { Log } from '../log.ts';
import type { MainWindow } from './main-window.ts';

/** Copies errors and warnings of the screens to the log, which users can send us. They never see the console. */
export function logPage(window: MainWindow, log: Pick<Log, 'warn' | 'error'>) {
  const { devtools } = window;
  devtools.on('Runtime.consoleAPICalled', ({ type, args }, from) => {
    if (from !== window.session || (type !== 'error' && type !== 'warning')) return;
    const texts = args.map(({ description, value }) => description ?? String(value));
    log[type === 'error' ? 'error' : 'warn']('[Screens]', ...texts);
  });
  devtools.on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception } }, from) => {
    if (from === window.session) log.error('[Screens]', exception?.description ?? text);
  });
  devtools.on('Inspector.targetCrashed', (_, from) => {
    if (from === window.session) log.error('[Screens] The page crashed');
  });
}
