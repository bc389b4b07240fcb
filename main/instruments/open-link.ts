import { openMeter } from './pocket/meter.ts';
import { openProbe } from './probe/probe.ts';
import { openBench } from './scpi/bench.ts';
import { openScpiLine } from './scpi/scpi-line.ts';
import type { InstrumentCommunications, LinkNeeds } from './link.ts';
import { openSerialPort, type SerialPort } from './serial-port.ts';
import type { UsbPort } from './usb.ts';
import { METER_MAKER, products } from './wire-words.ts';

interface Family {
  open(port: SerialPort, needs: LinkNeeds): Promise<InstrumentCommunications>;
  attempts: number;
  hasFlowControl: boolean;
}

const probes: Family = { open: openProbe, attempts: 13, hasFlowControl: false };
const scpi: Family = {
  attempts: 25,
  hasFlowControl: true,
  async open(port, needs) {
    const line = await openScpiLine(port, needs.log);
    return line.identification.includes(METER_MAKER) ? openMeter(port, line, needs) : openBench(port, line);
  },
};
const families: Partial<Record<number, Family>> = {
  [products.probe]: probes,
  [products.holtra]: probes,
  [products.scpi]: scpi,
};

function closeWhenUnplugged({ close }: SerialPort, unplugged: AbortSignal) {
  if (unplugged.aborted) close();
  else unplugged.addEventListener('abort', close);
}

const BETWEEN_ATTEMPTS_MS = 5000;

/**
 * Connects to the instrument at a port. Tries several times, since many instruments start slowly, and other programs
 * keep new ports open for a moment. Returns undefined when no attempt succeeds, or the kind of instrument isn't known.
 */
export async function openLink(
  { path, productId }: UsbPort,
  needs: LinkNeeds,
  unplugged: AbortSignal,
): Promise<InstrumentCommunications | undefined> {
  const family = families[productId];
  if (!family) return undefined;
  for (let attempt = 1; attempt <= family.attempts && !unplugged.aborted; attempt++) {
    let port: SerialPort | undefined;
    try {
      port = await openSerialPort(path, family.hasFlowControl);
      closeWhenUnplugged(port, unplugged);
      return await family.open(port, needs);
    } catch (error) {
      port?.close();
      needs.log.info('Unable to open device at', path, error);
    }
    await needs.clock.pause(BETWEEN_ATTEMPTS_MS, unplugged).catch(() => {});
  }
  return undefined;
}
