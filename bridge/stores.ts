import type { WriteReply } from './replies.ts';

export interface StoredRows<Doc> {
  total_rows: number;
  rows: { id: string; doc: Doc }[];
}

export interface FirmwareRecord {
  _id: string;
  _rev: string;
  instrument: string;
  version: string;
  date: string;
}

/** Known firmware versions of the instruments, `inst_firmware_db`. */
export interface FirmwareStore {
  getAllFirmware(): Promise<StoredRows<FirmwareRecord>>;
  addFirmware(instrument: string, version: string, date: string): Promise<WriteReply>;
  deleteFirmware(id: string, rev: string): Promise<WriteReply>;
}
