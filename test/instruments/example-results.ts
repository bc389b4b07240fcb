import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const folder = join(import.meta.dirname, '../../examples');

/** Returns the example documents as instruments store them: by project and name, without the ending. */
export const exampleResults = (project: string): Record<string, string> =>
  Object.fromEntries(
    readdirSync(folder)
      .filter((name) => name.endsWith('.json') && !name.endsWith('.tpl.json'))
      .map((name) => [`${project}/${name.replace('.json', '')}`, readFileSync(join(folder, name), 'utf8').trim()]),
  );
