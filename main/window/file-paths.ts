import { randomUUID } from 'node:crypto';
import type { DevTools } from './devtools.ts';

/** Returns the paths of the files that an expression yields in the page. A file made by a script has an empty path. */
export async function filePaths(devtools: DevTools, session: string, contextId: number, expression: string) {
  const objectGroup = randomUUID();
  const { result, exceptionDetails } = await devtools.send(
    'Runtime.evaluate',
    { expression, contextId, objectGroup, awaitPromise: true, userGesture: true },
    session,
  );
  if (exceptionDetails || !result.objectId) throw new Error('The page holds no such files');
  const { result: properties } = await devtools.send(
    'Runtime.getProperties',
    { objectId: result.objectId, ownProperties: true },
    session,
  );
  const files = properties.flatMap(({ name, value }) => (/^\d+$/.test(name) && value?.objectId) || []);
  const infos = await Promise.all(files.map((objectId) => devtools.send('DOM.getFileInfo', { objectId }, session)));
  devtools.tell('Runtime.releaseObjectGroup', { objectGroup }, session);
  return infos.map(({ path }) => path);
}
