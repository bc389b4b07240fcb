import { takeTurns } from '#kit/work/in-turn';

/** An open port: it ends for good when it is closed or its cable is pulled. */
export interface SerialPort {
  readonly gone: AbortSignal;
  /** Hands over each piece as it arrives. */
  listen(receive: (piece: Buffer) => void): void;
  /** Comes back when the port has taken everything; what is written meanwhile follows. */
  write(data: string | Uint8Array): Promise<void>;
  close(): void;
}

export const unpluggedError = (cause?: unknown) => new Error('The instrument was unplugged', { cause });

/** What we use of the library, whose own types can't be resolved. */
interface Binding {
  list(): Promise<{ path: string; vendorId?: string; productId?: string; serialNumber?: string }[]>;
  open(options: { path: string; baudRate: number; rtscts: boolean }): Promise<OpenPort>;
}
interface OpenPort {
  read(into: Buffer, offset: number, length: number): Promise<{ bytesRead: number }>;
  write(data: Buffer): Promise<void>;
  close(): Promise<void>;
  /** Not on Windows, whose reads fail by themselves. */
  poller?: { once(event: 'disconnect', then: () => void): void };
}

const OPEN_LIMIT_MS = 5000;
/** An instrument that takes nothing for so long will not take the rest. */
const WRITE_LIMIT_MS = 30_000;

/** Loaded when it is first needed: that takes 50 ms. */
export async function loadSerialPorts(): Promise<Binding> {
  const { autoDetect } = await import('@serialport/bindings-cpp');
  return autoDetect();
}

export async function openSerialPort(path: string, hasFlowControl = false): Promise<SerialPort> {
  const opening = loadSerialPorts().then((ports) => ports.open({ path, baudRate: 115_200, rtscts: hasFlowControl })); // USB has no baud rate
  const port = await openInTime(opening);
  const gone = new AbortController();
  const inTurn = takeTurns();
  const close = () => {
    if (gone.signal.aborted) return;
    gone.abort();
    port.close().catch(() => {}); // the cable may be gone
  };

  // a read that has begun when the cable is pulled would else find nothing, again and again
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
        const timer = setTimeout(close, WRITE_LIMIT_MS); // the write then fails
        try {
          await port.write(Buffer.from(data));
        } catch (cause) {
          close(); // a write may know of the pulled cable before anybody else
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
