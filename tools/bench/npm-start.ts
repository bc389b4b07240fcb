// How long the user waits after `npm start` when there is nothing to install or build. No window is shown.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { findBrowser } from '../../main/window/find-browser.ts';
import { inMs, median, print } from './figures.ts';

const RUNS = 5;
const home = await mkdtemp(join(tmpdir(), 'lumatrace-start-'));
const browser = join(home, 'browser');
const portFile = join(home, 'lumatrace', 'window', 'DevToolsActivePort');
// Starts the same browser, but with a port through which this bench can read its page.
await writeFile(browser, `#!/bin/sh\nexec '${findBrowser()}' --remote-debugging-port=0 "$@"\n`, { mode: 0o755 });
const env = { ...process.env, XDG_CONFIG_HOME: home, DISPLAY: '', WAYLAND_DISPLAY: '', LUMATRACE_BROWSER: browser };

async function isUsable(): Promise<boolean> {
  const [port] = (await readFile(portFile, 'utf8')).split('\n');
  const pages = (await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()) as {
    webSocketDebuggerUrl: string;
  }[];
  const socket = new WebSocket(pages[0]!.webSocketDebuggerUrl);
  await once(socket, 'open');
  const expression = `document.body.innerText.includes('Projects')`;
  socket.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params: { expression } }));
  const [{ data }] = (await once(socket, 'message')) as [{ data: string }];
  socket.close();
  return data.includes('"value":true');
}

async function startMs(): Promise<number> {
  await rm(portFile, { force: true });
  const start = performance.now();
  const program = spawn('npm', ['start'], { env, stdio: ['ignore', 'pipe', 'inherit'], detached: true });
  const closed = once(program.stdout.resume(), 'close'); // also waits for the end of the host
  while (!(await isUsable().catch(() => false))) await wait(10);
  const ms = performance.now() - start;
  process.kill(-program.pid!, 'SIGTERM'); // the whole group: npm alone would leave the host running
  await closed;
  return ms;
}

await startMs(); // creates the browser profile, and fills the caches
const times: number[] = [];
for (let run = 0; run < RUNS; run++) times.push(await startMs());
print('usable after npm start', inMs(median(times)), `the quickest ${inMs(Math.min(...times))}`);
await rm(home, { recursive: true, force: true, maxRetries: 5 });
