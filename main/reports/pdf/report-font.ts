import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { inflateSync } from 'node:zlib';
import type { PDFContext, PDFRef } from '@cantoo/pdf-lib';

const NAME = 'IBMPlexSans';
const [FIRST, LAST] = [0x20, 0xff];
/** What a reader of PDFs looks at; the rest is half of the file. */
const wanted = ['cmap', 'glyf', 'head', 'hhea', 'hmtx', 'loca', 'maxp'];

/** Puts the type of the reports into a document, for texts in the letters of western Europe. */
export function embedReportFont(context: PDFContext): { font: PDFRef; widthOf(text: string): number } {
  const woff = import.meta.resolve('@fontsource/ibm-plex-sans/files/ibm-plex-sans-latin-400-normal.woff');
  const tables = tablesOf(readFileSync(fileURLToPath(woff)));
  const [cmap, head, hhea, hmtx] = ['cmap', 'head', 'hhea', 'hmtx'].map((name) => tables.get(name)!);
  const perEm = head!.readUInt16BE(18) / 1000;
  const box = [36, 38, 40, 42].map((at) => head!.readInt16BE(at) / perEm);
  const [ascent, descent] = [4, 6].map((at) => hhea!.readInt16BE(at) / perEm);
  const lastWidth = hhea!.readUInt16BE(34) - 1; // all further glyphs have the same
  const widths = Array.from({ length: LAST - FIRST + 1 }, (_, place) => {
    const glyph = glyphOf(cmap!, FIRST + place);
    return hmtx!.readUInt16BE(4 * Math.min(glyph, lastWidth)) / perEm;
  });
  const descriptor = context.register(
    context.obj({
      Type: 'FontDescriptor',
      FontName: NAME,
      Flags: 32,
      FontBBox: box,
      ItalicAngle: 0,
      Ascent: ascent,
      Descent: descent,
      CapHeight: 698,
      StemV: 80,
      FontFile2: context.register(context.flateStream(fontFile(tables))),
    }),
  );
  const font = context.register(
    context.obj({
      Type: 'Font',
      Subtype: 'TrueType',
      BaseFont: NAME,
      Encoding: 'WinAnsiEncoding',
      FirstChar: FIRST,
      LastChar: LAST,
      Widths: widths,
      FontDescriptor: descriptor,
    }),
  );
  /** In ems. */
  const widthOf = (text: string) =>
    Array.from(text, (letter) => widths[letter.charCodeAt(0) - FIRST] ?? 0).reduce((sum, width) => sum + width, 0) /
    1000;
  return { font, widthOf };
}

/** A WOFF file packs each table by itself. */
function tablesOf(woff: Buffer): ReadonlyMap<string, Buffer<ArrayBuffer>> {
  const entries = Array.from({ length: woff.readUInt16BE(12) }, (_, place) => woff.subarray(44 + 20 * place));
  return new Map(
    entries.map((entry) => {
      const [start, packed, size] = [entry.readUInt32BE(4), entry.readUInt32BE(8), entry.readUInt32BE(12)];
      const data = Buffer.from(woff.subarray(start, start + packed));
      return [entry.toString('latin1', 0, 4), packed < size ? inflateSync(data) : data];
    }),
  );
}

/** The same as one TrueType file. */
function fontFile(tables: ReadonlyMap<string, Buffer<ArrayBuffer>>): Buffer {
  const directory = Buffer.alloc(12 + 16 * wanted.length);
  directory.writeUInt32BE(0x10000);
  directory.writeUInt16BE(wanted.length, 4);
  const parts = [directory];
  let size = directory.length;
  wanted.forEach((name, place) => {
    const table = tables.get(name)!;
    const entry = directory.subarray(12 + 16 * place);
    entry.write(name, 'latin1');
    entry.writeUInt32BE(size, 8);
    entry.writeUInt32BE(table.length, 12);
    parts.push(table, Buffer.alloc(-table.length & 3));
    size += (table.length + 3) & ~3;
  });
  return Buffer.concat(parts);
}

/** In the table for Unicode, whose segments stand in four lists: last letter, first letter, shift, place of their glyphs. */
function glyphOf(cmap: Buffer, letter: number): number {
  const offsets = Array.from({ length: cmap.readUInt16BE(2) }, (_, place) => cmap.readUInt32BE(8 + 8 * place));
  const table = cmap.subarray(offsets.find((offset) => cmap.readUInt16BE(offset) === 4));
  const size = table.readUInt16BE(6);
  let last = 14;
  while (table.readUInt16BE(last) < letter) last += 2;
  const first = last + size + 2;
  const inList = (list: number) => table.readUInt16BE(first + list * size);
  const [start, shift, range] = [inList(0), inList(1), inList(2)];
  if (letter < start) return 0;
  if (!range) return (letter + shift) & 0xffff;
  const glyph = table.readUInt16BE(first + 2 * size + range + 2 * (letter - start));
  return glyph && (glyph + shift) & 0xffff;
}
