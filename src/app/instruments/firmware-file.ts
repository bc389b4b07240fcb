import type { FirmwareRecord } from '#bridge/stores';

export type FirmwareEntry = Pick<FirmwareRecord, 'instrument' | 'version' | 'date'>;

/** What a file says of a firmware version; nothing when it is no such file. */
export function readFirmwareFile(text: string): FirmwareEntry | undefined {
  try {
    const { instrument, version, date } = JSON.parse(text) as Partial<FirmwareEntry>;
    return instrument ? ({ instrument, version, date } as FirmwareEntry) : undefined;
  } catch {
    return undefined;
  }
}

/** Files write a version as a number too: 2 and "2" are the same one. */
export const isDuplicateInstrument = ({ instrument, version }: FirmwareEntry, known: readonly FirmwareEntry[]) =>
  known.some((record) => record.instrument === instrument && record.version == version);
