import type { FirmwareRecord } from '#bridge/stores';

export type FirmwareEntry = Pick<FirmwareRecord, 'instrument' | 'version' | 'date'>;

/** Reads the description of a firmware version. Returns undefined when the file isn't one. */
export function readFirmwareFile(text: string): FirmwareEntry | undefined {
  try {
    const { instrument, version, date } = JSON.parse(text) as Partial<FirmwareEntry>;
    return instrument ? ({ instrument, version, date } as FirmwareEntry) : undefined;
  } catch {
    return undefined;
  }
}

/** Compares versions with `==`: some files have them as numbers, and 2 is the same version as "2". */
export const isDuplicateInstrument = ({ instrument, version }: FirmwareEntry, known: readonly FirmwareEntry[]) =>
  known.some((record) => record.instrument === instrument && record.version == version);
