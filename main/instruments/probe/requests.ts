import type { Log } from '../../log.ts';
import { answerTooLarge, MAX_ANSWER_MS, timeoutError } from '../answer-limit.ts';
import { unpluggedError, type SerialPort } from '../serial-port.ts';
import { readFrames } from './frames.ts';

const MAX_SILENCE_MS = 5000;

interface WaitingRequest {
  end(outcome: { body: unknown } | { problem: Error }): void;
  /** Begins its time limit anew. */
  restartTimer(): void;
}
interface Reply {
  transactionId?: unknown;
  status?: string;
  message?: string;
  body?: unknown;
}

export interface ProbeRequests {
  /** Answers the body of the reply. Any number may wait at once. */
  ask<Body>(method: Method, resource: string, body?: unknown, maxSilenceMs?: number): Promise<Body>;
  /** Writes what is no request; what the probe says meanwhile is dropped. */
  writeRaw(work: (write: SerialPort['write']) => Promise<void>): Promise<void>;
}
type Method = 'GET' | 'PUT' | 'POST' | 'DELETE';

/** Requests go out as lines of JSON, replies come back as frames: their number tells which request they answer. */
export function probeRequests(port: SerialPort, log: Log): ProbeRequests {
  const waiting = new Map<string, WaitingRequest>();
  let lastNumber = 0;
  let isIgnoringReplies = false;

  const newReader = () => readFrames(handleReply, (type) => log.warn('unrecognized type!', type));
  let receive = newReader();
  port.listen((piece) => {
    if (isIgnoringReplies) return;
    const isIncomplete = receive(piece);
    if (isIncomplete) for (const request of waiting.values()) request.restartTimer(); // a long reply may take its time
  });
  port.gone.addEventListener('abort', () => failAll(unpluggedError()));
  function failAll(problem: Error) {
    for (const request of waiting.values()) request.end({ problem });
  }

  function handleReply(json?: string) {
    if (json === undefined) return failAll(answerTooLarge()); // whichever it answers
    const reply = parseReply(json);
    const request = waiting.get(String(reply?.transactionId));
    log.debug('<<<', reply?.transactionId, reply?.status, json.length);
    if (!reply || !request) return log.warn('A reply that nobody waits for');
    if (reply.status === 'ok') request.end({ body: reply.body ?? {} });
    else request.end({ problem: new Error(reply.message || 'The instrument refused the request') });
  }

  return {
    ask: <Body>(method: Method, resource: string, body?: unknown, maxSilenceMs = MAX_SILENCE_MS) =>
      new Promise<Body>((resolve, reject) => {
        lastNumber += 1;
        const number = String(lastNumber);
        const deadline = Date.now() + MAX_ANSWER_MS;
        let timer: NodeJS.Timeout | undefined;
        const request: WaitingRequest = {
          end(outcome) {
            clearTimeout(timer);
            waiting.delete(number);
            if ('problem' in outcome) reject(outcome.problem);
            else resolve(outcome.body as Body);
          },
          restartTimer() {
            if (Date.now() > deadline) return;
            clearTimeout(timer);
            timer = setTimeout(() => request.end({ problem: timeoutError() }), maxSilenceMs);
          },
        };
        waiting.set(number, request);
        request.restartTimer();
        log.debug('>>>', number, method, resource); // never the body: it may unlock the probe
        const line = JSON.stringify({ transactionId: number, method, resource, body });
        port.write(`${line}\n`).catch((problem) => request.end({ problem }));
      }),

    async writeRaw(work) {
      isIgnoringReplies = true;
      try {
        await work(port.write);
      } finally {
        receive = newReader(); // the rest of a reply may have been dropped
        isIgnoringReplies = false;
      }
    },
  };
}

function parseReply(json: string): Reply | undefined {
  try {
    return JSON.parse(json) as Reply;
  } catch {
    return undefined;
  }
}
