import { Worker } from 'node:worker_threads';
import type { Preparation } from './prepare-result.ts';
import type { PreparationTask } from './prepare-worker.ts';

const WORKERS = 2;
const IDLE_MS = 10_000;

interface Hand {
  worker: Worker;
  waiting: Map<number, (answer: Preparation) => void>;
}

/** Reads and checks result files beside the host's event loop, in workers that end when nothing is left to do. */
export class Preparer {
  private readonly hands: Hand[] = [];
  private next = 0;
  private idle: NodeJS.Timeout | undefined;

  prepare(task: PreparationTask): Promise<Preparation> {
    clearTimeout(this.idle);
    const hand = this.freest();
    return new Promise((resolve) => {
      const id = this.next++;
      hand.waiting.set(id, resolve);
      hand.worker.postMessage({ id, task });
    });
  }

  async close(): Promise<void> {
    clearTimeout(this.idle);
    await Promise.all(this.hands.splice(0).map(({ worker }) => worker.terminate()));
  }

  private freest(): Hand {
    const free = this.hands.toSorted((a, b) => a.waiting.size - b.waiting.size)[0];
    return free && (!free.waiting.size || this.hands.length === WORKERS) ? free : this.start();
  }

  private start(): Hand {
    const hand: Hand = { worker: new Worker(new URL('./prepare-worker.ts', import.meta.url)), waiting: new Map() };
    hand.worker.unref();
    hand.worker.on('message', ({ id, answer }: { id: number; answer: Preparation }) => {
      hand.waiting.get(id)?.(answer);
      hand.waiting.delete(id);
      if (this.hands.every(({ waiting }) => !waiting.size)) {
        this.idle = setTimeout(() => void this.close(), IDLE_MS).unref();
      }
    });
    // Such as a file too large for its memory: what it had in hand is refused, the next task gets a new worker.
    hand.worker.on('error', (error) => this.lose(hand, String(error)));
    hand.worker.on('exit', () => this.lose(hand, 'The file could not be read'));
    this.hands.push(hand);
    return hand;
  }

  private lose(hand: Hand, message: string): void {
    const at = this.hands.indexOf(hand);
    if (at >= 0) this.hands.splice(at, 1);
    for (const resolve of hand.waiting.values()) resolve({ ok: false, reason: 'damaged', message });
    hand.waiting.clear();
  }
}
