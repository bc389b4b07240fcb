import { PrintBrowser, type PdfOptions } from './print-browser.ts';

export interface PdfPrinter {
  /** A whole HTML document; it may name files of the program's own pages, like `/assets/…`. */
  print(html: string, options?: PdfOptions): Promise<Buffer>;
  close(): Promise<void>;
}

/** More pages at once print no faster. */
const PAGES = 4;
const IDLE_MS = 60_000;

/** `start` begins with the first document; the browser ends again when none came for a while. */
export function openPdfPrinter(start: () => PrintBrowser): PdfPrinter {
  let browser: PrintBrowser | undefined;
  let free: string[] = [];
  let idle: NodeJS.Timeout | undefined;
  let running = 0;
  const waiting: (() => void)[] = [];

  function current(): PrintBrowser {
    if (browser) return browser;
    const started = start();
    void started.closed.then(() => {
      if (browser === started) browser = undefined;
    });
    free = [];
    return (browser = started);
  }

  async function close() {
    clearTimeout(idle);
    await browser?.close();
  }

  return {
    async print(html, options = {}) {
      if (running >= PAGES) await new Promise<void>((resolve) => waiting.push(resolve));
      else running++;
      clearTimeout(idle);
      try {
        const printing = current();
        const page = free.pop() ?? (await printing.openPage());
        const pdf = await printing.print(page, html, options);
        free.push(page); // one that failed is not used again
        return pdf;
      } finally {
        const next = waiting.shift();
        if (next) next();
        else if (--running === 0) idle = setTimeout(() => void close(), IDLE_MS).unref();
      }
    },
    close,
  };
}
