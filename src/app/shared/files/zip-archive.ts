import { safeFileName, uniqueNames } from '#kit/files/safe-file-name';
import type { ZipEntry } from './zip.worker.ts';

/** A ZIP file. A worker compresses each entry while the caller prepares the next one. */
export class ZipArchive {
  private readonly worker = new Worker(new URL('./zip.worker', import.meta.url), { type: 'module' });
  private readonly unique = uniqueNames();
  private readonly done = new Promise<Blob>((resolve, reject) => {
    this.worker.onmessage = ({ data }: MessageEvent<Blob>) => resolve(data);
    this.worker.onerror = (event) => reject(new Error(event.message));
  });

  add(name: string, content: Uint8Array | string) {
    const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : new Uint8Array(content);
    this.send({ name: this.unique(safeFileName(name)), content: bytes }, [bytes.buffer]);
  }

  async finish(): Promise<Blob> {
    this.send(undefined);
    return this.done.finally(() => this.worker.terminate());
  }

  private send(entry: ZipEntry, transfer: Transferable[] = []) {
    this.worker.postMessage(entry, transfer);
  }
}
