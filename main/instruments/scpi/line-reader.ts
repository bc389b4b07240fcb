import { MAX_FILE_BYTES } from '../../files/max-file-bytes.ts';
import { fitsInMemory } from '../../work/memory-limits.ts';
import { timeoutError } from '../answer-limit.ts';
import { type SerialPort, unpluggedError } from '../serial-port.ts';

const LINE_FEED = 10;
/** More unread lines than this can't be answers, and are dropped. */
const MAX_WAITING_LINES = 1000;

/** Created only once: a function created inside `next` would keep the last answer in memory until the next question. */
const ignore = () => {};

/** Reads the lines that arrive at a port one by one. */
export function readLines(port: SerialPort) {
  const lines: Buffer[] = [];
  let unfinished: Buffer[] = []; // joined once per line: joining after each piece takes seconds for a large result
  let size = 0;
  let deadline = Infinity;
  /** Lets the waiting call of `next` look for its line. */
  let checkLines: (isTooLarge?: boolean) => void = ignore;

  port.listen((piece) => {
    if (!lines.length && !unfinished.length) size = 0;
    size += piece.length;
    let start = 0;
    for (let end = piece.indexOf(LINE_FEED); end >= 0; end = piece.indexOf(LINE_FEED, start)) {
      lines.push(Buffer.concat([...unfinished, piece.subarray(start, end)]));
      unfinished = [];
      start = end + 1;
    }
    if (start < piece.length) unfinished.push(piece.subarray(start));
    const isTooLarge = size > MAX_FILE_BYTES || lines.length > MAX_WAITING_LINES;
    if (isTooLarge) {
      lines.splice(0);
      unfinished = [];
    }
    checkLines(isTooLarge);
  });
  port.gone.addEventListener('abort', () => checkLines());

  return {
    /** Call this before each question. Drops lines that arrived unasked, and limits the time for the whole answer. */
    startAnswer(maxAnswerMs: number) {
      lines.splice(0);
      deadline = Date.now() + maxAnswerMs;
    },
    /** Returns the next line, or undefined for one that is too large. Each piece of it starts the time limit again. */
    next: (maxSilenceMs: number) =>
      new Promise<string | undefined>((resolve, reject) => {
        let timer: NodeJS.Timeout | undefined;
        const end = (done: () => void) => {
          clearTimeout(timer);
          checkLines = ignore;
          done();
        };
        checkLines = (isTooLarge) => {
          if (isTooLarge) return end(() => resolve(undefined));
          if (Date.now() > deadline) return end(() => reject(timeoutError()));
          const line = lines.shift();
          if (line) return end(() => resolve(fitsInMemory(line) ? line.toString() : undefined));
          if (port.gone.aborted) return end(() => reject(unpluggedError()));
          clearTimeout(timer);
          timer = setTimeout(() => end(() => reject(timeoutError())), maxSilenceMs);
        };
        checkLines();
      }),
  };
}
