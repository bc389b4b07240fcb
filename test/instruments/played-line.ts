import type { PlayedInstrument, Socket } from './sockets.ts';

export interface PlayedLine {
  play: PlayedInstrument;
  /** Every line that it was sent. */
  heard: string[];
  /** Runs before each answer: to be late, or to leave in the middle. */
  before: (line: string, socket: Socket) => void | Promise<void>;
}

type Answer = (line: string, socket: Socket) => string | undefined | void | Promise<string | undefined | void>;

/** An instrument that reads lines and answers them one after the other, each with a line or not at all. */
export function playedLine(answer: Answer): PlayedLine {
  const played: PlayedLine = {
    heard: [],
    before: () => {},
    play(socket) {
      let rest = '';
      let lastAnswer = Promise.resolve();
      const answerLine = async (line: string) => {
        played.heard.push(line);
        await played.before(line, socket);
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
  return played;
}

/** What SCPI instruments keep: results by project and file name, as in `Ring/F07.json`. */
export type StoredFiles = Record<string, unknown>;

/** Answers the reading of a file, whose command `read` words. */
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
