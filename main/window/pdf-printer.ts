import { BrowserEnded } from './devtools.ts';
import { TooSlow, type PdfOptions, type PrintBrowser } from './print-browser.ts';

export interface PdfPrinter {
  /** A whole HTML document; it may name files of the program's own pages, like `/assets/…`, and those of `folder`. */
  print(html: string, options?: PdfOptions): Promise<Buffer>;
  /** What is being printed fails; the next document starts a new browser. */
  close(): Promise<void>;
}

/** More pages at once print no faster. */
const PAGES = 4;
const IDLE_MS = 60_000;

/** `start` begins with the first document; the browser ends again when none came for a while. */
export function openPdfPrinter(start: () => PrintBrowser): PdfPrinter {
  let browser: PrintBrowser | undefined;
  let ended = Promise.resolve(); // the last browser: the next one needs its profile
  let dismissed: PrintBrowser | undefined;
  let free: string[] = [];
  let idle: NodeJS.Timeout | undefined;
  let running = 0;
  const waiting: { begin(): void; giveUp(reason: Error): void }[] = [];

  async function current(): Promise<PrintBrowser> {
    await ended;
    if (browser) return browser;
    const started = start();
    void started.closed.then(() => forget(started));
    free = [];
    browser = started;
    return started;
  }

  function forget(lost: PrintBrowser) {
    if (browser !== lost) return;
    browser = undefined;
    ended = lost.closed;
  }

  async function close() {
    clearTimeout(idle);
    for (const { giveUp } of waiting.splice(0)) giveUp(new BrowserEnded()); // else they would start a new browser
    if (!browser) return ended;
    dismissed = browser;
    forget(browser); // a document that comes now waits for the next one
    await dismissed.close();
  }

  /** A failure is mostly not the document's fault: the memory was short, or somebody has ended the process. */
  async function printSafely(html: string, options: PdfOptions, isAgain = false): Promise<Buffer> {
    const printing = await current();
    let page = free.pop();
    try {
      page ??= await printing.openPage();
      const pdf = await printing.print(page, html, options);
      if (printing === browser) free.push(page);
      return pdf;
    } catch (error) {
      if (page) printing.closePage(page);
      if (error instanceof BrowserEnded) forget(printing);
      if (isAgain || error instanceof TooSlow || printing === dismissed) throw error;
      return printSafely(html, options, true);
    }
  }

  return {
    async print(html, options = {}) {
      if (running >= PAGES) await new Promise<void>((begin, giveUp) => waiting.push({ begin, giveUp }));
      else running++;
      clearTimeout(idle);
      try {
        return await printSafely(html, options);
      } finally {
        const next = waiting.shift();
        if (next) next.begin();
        else running--;
        if (running === 0) idle = setTimeout(() => void close(), IDLE_MS).unref();
      }
    },
    close,
  };
}
