import type { SimulatedInstrument, Socket } from './sockets.ts';

export interface SimulatedLine {
  instrument: SimulatedInstrument;
  /** All lines that the instrument has received. */
  heard: string[];
  /** Runs before each answer. Tests use it to delay the answer, or to pull the cable. */
  before: (line: string, socket: Socket) => void | Promise<void>;
}

type Answer = (line: string, socket: Socket) => string | undefined | void | Promise<string | undefined | void>;

/** Simulates an instrument that reads lines and answers them one after the other, each with one line or none. */
export function simulatedLine(answer: Answer): SimulatedLine {
  const simulated: SimulatedLine = {
    heard: [],
    before: () => {},
    instrument(socket) {
      let rest = '';
      let lastAnswer = Promise.resolve();
      const answerLine = async (line: string) => {
        simulated.heard.push(line);
        await simulated.before(line, socket);
        const reply = await answer(line, socket);
        if (typeof reply === 'string') socket.say(`${reply}\n`);
      };
      return (piece) => {
        const lines = (rest + piece.toString()).split('\n');
        rest = lines.pop() ?? '';
        for (const line of lines) lastAnswer = lastAnswer.then(() => answerLine(line));
      };
    },
  };
  return simulated;
}

/** The results that an SCPI instrument stores, by project and file name, as in `Ring/F07.json`. */
export type StoredFiles = Record<string, unknown>;

/** Returns the file that a line asks for, or undefined. `commandFor` returns the command that reads a file. */
export function readStoredFile(
  line: string,
  files: StoredFiles,
  commandFor: (project: string, file: string) => string,
) {
  for (const [path, content] of Object.entries(files)) {
    const [project = '', file = ''] = path.split('/');
    if (line === commandFor(project, file)) return typeof content === 'string' ? content : JSON.stringify(content);
  }
  return undefined;
}
