import type { AssetDetails } from '#bridge/instrument';
import { withoutProfiles } from '../link.ts';
import type { SerialPort } from '../serial-port.ts';
import type { ScpiLine } from './scpi-line.ts';

/**
 * Returns the members that are the same for all instruments with SCPI commands. These instruments report no features.
 */
export async function scpiInstrument(port: SerialPort, line: ScpiLine, protocol: { label: string; info: string }) {
  const readInfo = async (): Promise<AssetDetails> => ({
    assetInfo: await line.askJson(protocol.info),
    apiSupport: [],
    infoVersion: 1,
  });
  const details = await readInfo();
  return {
    ...withoutProfiles,
    label: protocol.label,
    details,
    gone: port.gone,
    close: port.close,
    refreshInfo: async () => Object.assign(details, await readInfo()),
  };
}
