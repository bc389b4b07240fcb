import type { BridgeEvents } from '#bridge/objects';
import { listen } from './host-connection.ts';

/** What the host tells of one run among others. */
type RunEvent = {
  [Name in keyof BridgeEvents]: 'run' extends keyof BridgeEvents[Name] ? Name : never;
}[keyof BridgeEvents];

/** Runs an operation of the host and shows the progress of this run only. Pass a mark to be able to cancel the run. */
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
