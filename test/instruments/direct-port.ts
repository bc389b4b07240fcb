import { type SerialPort, unpluggedError } from '../../main/instruments/serial-port.ts';
import type { SimulatedInstrument } from './sockets.ts';

/** Connects to a simulated instrument without a terminal, for tests that only exchange messages. */
export function directPort(instrument: SimulatedInstrument): SerialPort {
  const gone = new AbortController();
  const refuse = async () => {
    throw new Error('A simulated instrument needs sockets for that');
  };
  let receive: (piece: Buffer) => void = () => {};
  const hear = instrument({
    async say(data) {
      await undefined;
      if (!gone.signal.aborted) receive(Buffer.from(data));
    },
    leave: async () => gone.abort(),
    comeBack: refuse,
    becomeDrive: refuse,
    leaveDrive: refuse,
  });
  return {
    gone: gone.signal,
    listen(listener) {
      receive = listener;
    },
    async write(data) {
      if (gone.signal.aborted) throw unpluggedError();
      hear(Buffer.from(data));
    },
    close: () => gone.abort(),
  };
}
