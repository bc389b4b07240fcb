import { takeTurns } from '#kit/work/in-turn';

/** An open port. Once it is closed, or its cable is pulled, it can't be used again. */
export interface SerialPort {
  /** Aborted when the port has been closed or its cable was pulled. */
  readonly gone: AbortSignal;
  /** Calls `receive` with each piece of data as it arrives. */
  listen(receive: (piece: Buffer) => void): void;
  /** Resolves when the port has accepted all data. Writes that overlap go out one after the other. */
  write(data: string | Uint8Array): Promise<void>;
  close(): void;
}

export const unpluggedError = (cause?: unknown) => new Error('The instrument was unplugged', { cause });

/** The part of the library that is used here. TypeScript can't find the library's own types. */
interface Binding {
  list(): Promise<{ path: string; vendorId?: string; productId?: string; serialNumber?: string }[]>;
  open(options: { path: string; baudRate: number; rtscts: boolean }): Promise<OpenPort>;
}
interface OpenPort {
  read(into: Buffer, offset: number, length: number): Promise<{ bytesRead: number }>;
  write(data: Buffer): Promise<void>;
  close(): Promise<void>;
  /** Absent on Windows, where reads fail by themselves when the cable is pulled. */
  poller?: { once(event: 'disconnect', then: () => void): void };
}

const OPEN_LIMIT_MS = 5000;
/** An instrument that accepts no data for this long won't accept the rest either. */
const WRITE_LIMIT_MS = 30_000;

/** Loads the library when it is first needed, since that takes 50 ms. */
export async function loadSerialPorts(): Promise<Binding> {
  const { autoDetect } = await import('@serialport/bindings-cpp');
  return autoDetect();
}

export async function openSerialPort(path: string, hasFlowControl = false): Promise<SerialPort> {
  const options = { path, baudRate: 115_200, rtscts: hasFlowControl }; // USB ignores the baud rate
  const opening = loadSerialPorts().then((ports) => ports.open(options));
  const port = await openInTime(opening);
  const gone = new AbortController();
  const inTurn = takeTurns();
  const close = () => {
    if (gone.signal.aborted) return;
    gone.abort();
    port.close().catch(() => {}); // the cable may be gone
  };

  // without this, a read that has begun before the cable is pulled would return nothing again and again
  port.poller?.once('disconnect', close);

  async function read(receive: (piece: Buffer) => void) {
    const buffer = Buffer.alloc(65_536);
    while (!gone.signal.aborted) {
      const { bytesRead } = await port.read(buffer, 0, buffer.length);
      receive(Buffer.from(buffer.subarray(0, bytesRead)));
    }
  }

  return {
    gone: gone.signal,
    close,
    listen: (receive) => void read(receive).then(close, close),
    write: (data) =>
      inTurn(async () => {
        const timer = setTimeout(close, WRITE_LIMIT_MS); // closing makes the write fail
        try {
          await port.write(Buffer.from(data));
        } catch (cause) {
          close(); // a write can be the first to notice that the cable was pulled
          throw unpluggedError(cause);
        } finally {
          clearTimeout(timer);
        }
      }),
  };
}

async function openInTime(opening: Promise<OpenPort>): Promise<OpenPort> {
  let timer: NodeJS.Timeout | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The port did not open')), OPEN_LIMIT_MS);
  });
  try {
    return await Promise.race([opening, timeout]);
  } catch (error) {
    opening.then((port) => port.close()).catch(() => {});
    throw error;
  } finally {
    clearTimeout(timer);
  }
}
