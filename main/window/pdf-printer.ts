import { BrowserEnded } from './devtools.ts';
import { TooSlow, type PdfOptions, type PrintBrowser } from './print-browser.ts';

export interface PdfPrinter {
  /** A whole HTML document; it may name files of the program's own pages, like `/assets/…`, and those of `folder`. */
  print(html: string, options?: PdfOptions): Promise<Buffer>;
  /** What is being printed fails; the next document starts a new browser. */
  close(): Promise<void>;
}

/** More pages at once print no faster. */
const MAX_PAGES = 4;
const MAX_IDLE_MS = 60_000;

/** `start` begins with the first document; the browser ends again when none came for a while. */
export function openPdfPrinter(start: () => PrintBrowser): PdfPrinter {
  let browser: PrintBrowser | undefined;
  let ended = Promise.resolve(); // the last browser: the next one needs its profile
  let closedByUs: PrintBrowser | undefined;
  let freePages: string[] = [];
  let idleTimer: NodeJS.Timeout | undefined;
  let runningCount = 0;
  const waiting: { begin(): void; fail(reason: Error): void }[] = [];

  async function currentBrowser(): Promise<PrintBrowser> {
    await ended;
    if (browser) return browser;
    const started = start();
    void started.closed.then(() => forget(started));
    freePages = [];
    browser = started;
    return started;
  }

  function forget(lost: PrintBrowser) {
    if (browser !== lost) return;
    browser = undefined;
    ended = lost.closed;
  }

  async function close() {
    clearTimeout(idleTimer);
    for (const { fail } of waiting.splice(0)) fail(new BrowserEnded()); // else they would start a new browser
    if (!browser) return ended;
    closedByUs = browser;
    forget(browser); // a document that comes now waits for the next one
    await closedByUs.close();
  }

  /** A failure is mostly not the document's fault: the memory was short, or somebody has ended the process. */
  async function printSafely(html: string, options: PdfOptions, isRetry = false): Promise<Buffer> {
    const printing = await currentBrowser();
    let page = freePages.pop();
    try {
      page ??= await printing.openPage();
      const pdf = await printing.print(page, html, options);
      if (printing === browser) freePages.push(page);
      return pdf;
    } catch (error) {
      if (page) printing.closePage(page);
      if (error instanceof BrowserEnded) forget(printing);
      if (isRetry || error instanceof TooSlow || printing === closedByUs) throw error;
      return printSafely(html, options, true);
    }
  }

  return {
    async print(html, options = {}) {
      if (runningCount >= MAX_PAGES) await new Promise<void>((begin, fail) => waiting.push({ begin, fail }));
      else runningCount++;
      clearTimeout(idleTimer);
      try {
        return await printSafely(html, options);
      } finally {
        const next = waiting.shift();
        if (next) next.begin();
        else runningCount--;
        if (runningCount === 0) idleTimer = setTimeout(() => void close(), MAX_IDLE_MS).unref();
      }
    },
    close,
  };
}
