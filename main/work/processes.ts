import { type ChildProcess, fork } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { takeTurns } from '#kit/work/in-turn';
import { tooLarge } from './memory-limits.ts';
import type { Reply, Request } from './worker.ts';

const IDLE_MS = 2000;

/** Sends requests to a separate process, one at a time. The process starts when it is needed and ends when idle. */
export class Processes {
  private readonly tasks: URL;
  private readonly maxMb: number;
  private readonly inTurn = takeTurns();
  private process: ChildProcess | undefined;
  private idle: NodeJS.Timeout | undefined;
  private stops = 0;
  /** Rejects the request that is waiting for an answer. */
  private fail: (reason: Error) => void = () => {};

  /** Node ends the process when its values take more than `maxMb`. In a thread this would end the whole host. */
  constructor(tasks: URL, maxMb: number) {
    this.tasks = tasks;
    this.maxMb = maxMb;
  }

  /** Rejects with `tooLarge` when the process ran out of memory. */
  run(request: Request): Promise<Reply> {
    const { stops } = this;
    return this.inTurn(() => {
      if (stops < this.stops) throw stopped();
      return this.ask(request);
    });
  }

  /** Rejects the current request and all that wait. */
  stop(): void {
    this.stops++;
    this.fail(stopped());
    this.end();
  }

  private async ask(request: Request): Promise<Reply> {
    clearTimeout(this.idle);
    this.process ??= this.start();
    const { process } = this;
    try {
      return await new Promise((resolve, reject) => {
        this.fail = reject;
        process.once('message', resolve);
        process.send(request);
      });
    } finally {
      this.idle = setTimeout(() => this.end(), IDLE_MS).unref();
    }
  }

  private start(): ChildProcess {
    const process = fork(fileURLToPath(new URL('./process.ts', import.meta.url)), [this.tasks.href], {
      // The whole process takes up to twice the memory of its values. A small space for new values reduces that.
      execArgv: [`--max-old-space-size=${this.maxMb}`, '--max-semi-space-size=8'],
      serialization: 'advanced',
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    });
    const lose = (reason: Error) => {
      if (this.process !== process) return;
      this.process = undefined;
      this.fail(reason);
    };
    // The process exits with 1 after an error. Otherwise Node or the system has ended it because of its memory.
    return process.on('error', lose).on('exit', (code) => lose(code === 1 ? stopped() : tooLarge()));
  }

  private end(): void {
    clearTimeout(this.idle);
    this.process?.kill('SIGKILL');
    this.process = undefined;
  }
}

export const stopped = () => new Error('The work was stopped');
