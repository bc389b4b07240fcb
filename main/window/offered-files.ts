import { basename } from 'node:path';
import { readFileReply, typeOf, type PageReply } from './pages.ts';

/** A path on the disk, or content that only exists in memory. */
type Offered = string | { name: string; content: Uint8Array };

/** Files that our page may show or download. Each has its own address. */
export class OfferedFiles {
  private readonly offered = new Map<string, Offered>();
  private count = 0;

  /** Returns the address of the file. */
  offer(file: Offered): string {
    const name = typeof file === 'string' ? basename(file) : file.name;
    this.count++;
    const address = `/files/${this.count}/${encodeURIComponent(name)}`;
    this.offered.set(address, file);
    return address;
  }

  withdraw(address: string) {
    this.offered.delete(address);
  }

  /** Returns `undefined` when there is no file at that address. */
  read(address: string): Promise<PageReply> | undefined {
    const file = this.offered.get(address);
    if (file === undefined) return undefined;
    if (typeof file === 'string') return readFileReply(file);
    return Promise.resolve({ status: 200, type: typeOf(file.name), body: file.content });
  }
}
