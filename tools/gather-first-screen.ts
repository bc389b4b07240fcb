// After `ng build`: the sixty files that the first screen is made of become a few, and the page asks for them at once.
// It is there a tenth of a second sooner.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { rolldown } from 'rolldown';

interface Chunk {
  entryPoint?: string;
  bytes: number;
  imports: readonly { path: string; kind: string }[];
}

const pages = 'dist';
/** One big file would be compiled by one core. */
const PARTS = 4;
const stats = readFileSync(join(pages, 'browser-stats.json'), 'utf8');
const { outputs } = JSON.parse(stats) as { outputs: Record<string, Chunk> };
const entry = (source: string) => Object.keys(outputs).find((file) => outputs[file]?.entryPoint === source) ?? '';

/** What must be there before this file runs and the file itself, each after all that it imports. */
function inOrder(file: string, before = new Set<string>(), seen = new Set<string>()): ReadonlySet<string> {
  if (seen.has(file)) return before;
  seen.add(file);
  for (const { path, kind } of outputs[file]?.imports ?? [])
    if (kind === 'import-statement') inOrder(path, before, seen);
  return before.add(file);
}

const main = entry('src/main.ts');
const start = entry('src/app/start.ts');
const first = inOrder(main);
const parts = new Map([...first].filter((file) => file !== main).map((file) => [file, 'first']));
const screen = [...inOrder(start)].filter((file) => !first.has(file));
const size = (files: readonly string[]) => files.reduce((sum, file) => sum + outputs[file]!.bytes, 0);
// Cut in this order, no part needs a later one.
for (const [place, file] of screen.entries())
  parts.set(file, `screen-${Math.ceil((PARTS * size(screen.slice(0, place + 1))) / size(screen))}`);

const bundle = await rolldown({ input: join(pages, main), preserveEntrySignatures: 'allow-extension' });
const { output } = await bundle.write({
  dir: pages,
  entryFileNames: '[name].js',
  chunkFileNames: '[name].js',
  codeSplitting: { groups: [{ debugName: 'first screen', name: (id) => parts.get(basename(id)) ?? null }] },
  minify: { mangle: false, compress: false }, // the build has done the rest
});
const written = new Set(output.map(({ fileName }) => fileName));
for (const file of parts.keys()) if (!written.has(file)) rmSync(join(pages, file));

const page = readFileSync(join(pages, 'index.html'), 'utf8').replace(/<link rel="modulepreload"[^>]*>/g, '');
const files = [...new Set(parts.values())].map((part) => `${part}.js`);
const links = [...files, start].map((file) => `<link rel="modulepreload" href="${file}">`).join('');
writeFileSync(join(pages, 'index.html'), page.replace('<script src="polyfills', `${links}$&`));
