import { execFileSync } from 'node:child_process';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Page } from '#test/page';
import { findBrowser, noBrowser } from '../../main/window/find-browser.ts';
import { MainWindow } from '../../main/window/main-window.ts';

/**
 * Builds a bench page, such as `trace-page`, and opens it in a browser without a window. The page has to define a
 * global function `show` when it is ready.
 */
export async function openBenchPage(name: string, files: Readonly<Record<string, unknown>> = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'lumatrace-bench-'));
  const pages = join(folder, 'browser');
  const source = `tools/bench/${name}`;
  execFileSync(
    'ng',
    ['build', '--browser', `${source}/page.ts`, '--ts-config', `${source}/tsconfig.json`, '--output-path', folder],
    { stdio: ['ignore', 'ignore', 'inherit'] },
  );
  for (const [file, contents] of Object.entries(files)) writeFileSync(join(pages, file), JSON.stringify(contents));

  const program = findBrowser();
  if (!program) throw new Error(noBrowser());
  const size = { width: 1280, height: 800 };
  const window = new MainWindow({ program, profile: join(folder, 'profile'), pages, visible: false, size });
  await window.open(() => Promise.reject(new Error('Here is no host')));
  const page = new Page(window);
  await page.until('the page', () => page.evaluate('!!globalThis.show'));

  async function close() {
    await window.close();
    await rm(folder, { recursive: true, force: true, maxRetries: 5 });
  }
  return { page, window, close };
}
