import { closeSync, openSync, writeFileSync } from 'node:fs';
import type { PDFContext, PDFRef } from '@cantoo/pdf-lib';

/** Writes the objects of a PDF document piece by piece, so that the file can be larger than the memory. */
export class PdfFile {
  private readonly context: PDFContext;
  /** Objects that can change until the end, such as the list of pages. */
  private readonly writtenLast: ReadonlySet<PDFRef>;
  private readonly file: number;
  private readonly offsets: number[] = [];
  private bytesWritten = 0;

  constructor(path: string, context: PDFContext) {
    this.context = context;
    this.writtenLast = new Set(context.enumerateIndirectObjects().map(([ref]) => ref));
    this.file = openSync(path, 'w');
    this.append(`${context.header}\n`);
  }

  /** Writes the objects that were added since the last call, and removes them from the memory. */
  write(leftOut = this.writtenLast) {
    for (const [ref, object] of this.context.enumerateIndirectObjects()) {
      if (leftOut.has(ref)) continue;
      const bytes = new Uint8Array(object.sizeInBytes());
      object.copyBytesInto(bytes, 0);
      this.offsets[ref.objectNumber] = this.bytesWritten;
      this.append(`${ref.objectNumber} 0 obj\n`, bytes, '\nendobj\n');
      this.context.delete(ref);
    }
  }

  /** Writes the remaining objects, and the table with the offsets of all. */
  end() {
    this.write(new Set());
    const { Root, Info } = this.context.trailerInfo;
    const entries = Array.from(this.offsets, (offset) =>
      offset === undefined ? '0000000000 65535 f \n' : `${String(offset).padStart(10, '0')} 00000 n \n`,
    );
    const trailer = this.context.obj({ Size: entries.length, Root, Info });
    const table = `xref\n0 ${entries.length}\n${entries.join('')}`;
    this.append(`${table}trailer\n${trailer}\nstartxref\n${this.bytesWritten}\n%%EOF\n`);
  }

  close = () => closeSync(this.file);

  private append(...parts: readonly (string | Uint8Array)[]) {
    const bytes = Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part, 'latin1') : part)));
    writeFileSync(this.file, bytes);
    this.bytesWritten += bytes.length;
  }
}
