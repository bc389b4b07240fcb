import type { BridgeEvents } from '#bridge/objects';
import { listen } from './host-connection.ts';

/** The names of events that belong to one run of an operation. `run` in their payload says to which one. */
type RunEvent = {
  [Name in keyof BridgeEvents]: 'run' extends keyof BridgeEvents[Name] ? Name : never;
}[keyof BridgeEvents];

/** Runs an operation of the host, and calls `show` for the events of this run. Pass your own `run` to cancel it. */
export async function followRun<Name extends RunEvent, Answer>(
  event: Name,
  show: (message: BridgeEvents[Name]) => void,
  start: (run: string) => Promise<Answer>,
  run: string = crypto.randomUUID(),
): Promise<Answer> {
  const stopListening = listen(event, (message) => {
    if (message.run === run) show(message);
  });
  try {
    return await start(run);
  } finally {
    stopListening();
  }
}
