import type { DevTools } from './devtools.ts';

/** Lets the user save what stands at an address; answers where, or `undefined` when they cancelled. */
export async function download(devtools: DevTools, session: string, url: string): Promise<string | undefined> {
  let guid: string | undefined;
  const stop: (() => void)[] = [];
  try {
    return await new Promise((resolve, reject) => {
      stop.push(
        devtools.on('Browser.downloadWillBegin', (begun) => {
          if (begun.url === url) ({ guid } = begun);
        }),
        devtools.on('Browser.downloadProgress', (progress) => {
          if (progress.guid !== guid || progress.state === 'inProgress') return;
          resolve(progress.state === 'completed' ? progress.filePath : undefined);
        }),
      );
      void devtools.closed.then(() => resolve(undefined));
      const script = `Object.assign(document.createElement('a'), { href: ${JSON.stringify(url)}, download: '' }).click()`;
      devtools.send('Runtime.evaluate', { expression: script, userGesture: true }, session).catch(reject);
    });
  } finally {
    for (const remove of stop) remove();
  }
}
