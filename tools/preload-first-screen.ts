// After `ng build`: the page asks at once for all that its first screen is made of, not for one import after the other.
import { readFileSync, writeFileSync } from 'node:fs';

interface Chunk {
  entryPoint?: string;
  imports: readonly { path: string; kind: string }[];
}

const { outputs } = JSON.parse(readFileSync('dist/browser-stats.json', 'utf8')) as { outputs: Record<string, Chunk> };
const chunks = new Set(Object.keys(outputs).filter((file) => outputs[file]?.entryPoint === 'src/app/start.ts'));
for (const file of chunks)
  for (const { path, kind } of outputs[file]?.imports ?? []) if (kind === 'import-statement') chunks.add(path);

const page = readFileSync('dist/index.html', 'utf8');
const missing = [...chunks].filter((file) => !page.includes(file));
const links = missing.map((file) => `<link rel="modulepreload" href="${file}">`).join('');
writeFileSync('dist/index.html', page.replace('</body>', `${links}</body>`));
