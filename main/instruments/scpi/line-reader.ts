import { timeoutError } from '../answer-limit.ts';
import { type SerialPort, unplugged } from '../serial-port.ts';

const LINE_FEED = 10;

/** The lines that arrive at a port, one by one. */
export function readLines(port: SerialPort) {
  const lines: string[] = [];
  let unfinished: Buffer[] = []; // joined once: copying them together piece by piece takes seconds for a large result
  let hear = () => {};

  port.listen((piece) => {
    let start = 0;
    for (let end = piece.indexOf(LINE_FEED); end >= 0; end = piece.indexOf(LINE_FEED, start)) {
      lines.push(Buffer.concat([...unfinished, piece.subarray(start, end)]).toString());
      unfinished = [];
      start = end + 1;
    }
    if (start < piece.length) unfinished.push(piece.subarray(start));
    hear();
  });
  port.gone.addEventListener('abort', () => hear());

  return {
    /** The limit counts silence, so a long line may take its time. */
    next: (limitMs: number) =>
      new Promise<string>((resolve, reject) => {
        let timer: NodeJS.Timeout | undefined;
        const end = (done: () => void) => {
          clearTimeout(timer);
          hear = () => {};
          done();
        };
        hear = () => {
          const line = lines.shift();
          if (line !== undefined) return end(() => resolve(line));
          if (port.gone.aborted) return end(() => reject(unplugged()));
          clearTimeout(timer);
          timer = setTimeout(() => end(() => reject(timeoutError())), limitMs);
        };
        hear();
      }),
    /** Forgets what nobody has asked for. */
    drop: () => lines.splice(0),
  };
}
