import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { inflateSync } from 'node:zlib';
import type { PDFContext, PDFRef } from '@cantoo/pdf-lib';

const FONT_NAME = 'IBMPlexSans';
const FIRST_CHARACTER = 0x20;
const LAST_CHARACTER = 0xff;
/** The tables that PDF viewers need. The others are half of the font file. */
const neededTables = ['cmap', 'glyf', 'head', 'hhea', 'hmtx', 'loca', 'maxp'];

/** Embeds the font of the reports into a PDF document, with the characters of Western European languages. */
export function embedReportFont(context: PDFContext): { font: PDFRef; widthOf(text: string): number } {
  const woff = import.meta.resolve('@fontsource/ibm-plex-sans/files/ibm-plex-sans-latin-400-normal.woff');
  const tables = tablesOf(readFileSync(fileURLToPath(woff)));
  const characterMap = tables.get('cmap')!;
  const fontHeader = tables.get('head')!;
  const lineMetrics = tables.get('hhea')!;
  const glyphMetrics = tables.get('hmtx')!;
  const unitsPerThousandth = fontHeader.readUInt16BE(18) / 1000;
  const box = [36, 38, 40, 42].map((offset) => fontHeader.readInt16BE(offset) / unitsPerThousandth);
  const lastWidthIndex = lineMetrics.readUInt16BE(34) - 1; // all later glyphs have the same width
  const widths = Array.from({ length: LAST_CHARACTER - FIRST_CHARACTER + 1 }, (_, index) => {
    const glyph = glyphOf(characterMap, FIRST_CHARACTER + index);
    return glyphMetrics.readUInt16BE(4 * Math.min(glyph, lastWidthIndex)) / unitsPerThousandth;
  });
  const descriptor = context.register(
    context.obj({
      Type: 'FontDescriptor',
      FontName: FONT_NAME,
      Flags: 32,
      FontBBox: box,
      ItalicAngle: 0,
      Ascent: lineMetrics.readInt16BE(4) / unitsPerThousandth,
      Descent: lineMetrics.readInt16BE(6) / unitsPerThousandth,
      CapHeight: 698,
      StemV: 80,
      FontFile2: context.register(context.flateStream(fontFile(tables))),
    }),
  );
  const font = context.register(
    context.obj({
      Type: 'Font',
      Subtype: 'TrueType',
      BaseFont: FONT_NAME,
      Encoding: 'WinAnsiEncoding',
      FirstChar: FIRST_CHARACTER,
      LastChar: LAST_CHARACTER,
      Widths: widths,
      FontDescriptor: descriptor,
    }),
  );
  /** Returns the width of a text as a multiple of the font size. */
  const widthOf = (text: string) => {
    const characterWidths = Array.from(text, (character) => widths[character.charCodeAt(0) - FIRST_CHARACTER] ?? 0);
    return characterWidths.reduce((sum, width) => sum + width, 0) / 1000;
  };
  return { font, widthOf };
}

/** Reads the tables of a WOFF file, which compresses each by itself. */
function tablesOf(woff: Buffer): ReadonlyMap<string, Buffer<ArrayBuffer>> {
  const entries = Array.from({ length: woff.readUInt16BE(12) }, (_, index) => woff.subarray(44 + 20 * index));
  return new Map(
    entries.map((entry) => {
      const start = entry.readUInt32BE(4);
      const packedBytes = entry.readUInt32BE(8);
      const tableBytes = entry.readUInt32BE(12);
      const data = Buffer.from(woff.subarray(start, start + packedBytes));
      return [entry.toString('latin1', 0, 4), packedBytes < tableBytes ? inflateSync(data) : data];
    }),
  );
}

/** Returns the needed tables as a TrueType file. */
function fontFile(tables: ReadonlyMap<string, Buffer<ArrayBuffer>>): Buffer {
  const directory = Buffer.alloc(12 + 16 * neededTables.length);
  directory.writeUInt32BE(0x10000);
  directory.writeUInt16BE(neededTables.length, 4);
  const parts = [directory];
  let start = directory.length;
  neededTables.forEach((name, index) => {
    const table = tables.get(name)!;
    const entry = directory.subarray(12 + 16 * index);
    entry.write(name, 'latin1');
    entry.writeUInt32BE(start, 8);
    entry.writeUInt32BE(table.length, 12);
    const padding = Buffer.alloc(-table.length & 3);
    parts.push(table, padding);
    start += table.length + padding.length;
  });
  return Buffer.concat(parts);
}

/**
 * Returns the number of a character's glyph. The font's table for Unicode, of format 4, divides the characters into
 * segments. Four lists hold the last character of each segment, its first character, its shift, and its offset to a
 * list of glyphs.
 */
function glyphOf(characterMap: Buffer, character: number): number {
  const tableCount = characterMap.readUInt16BE(2);
  const starts = Array.from({ length: tableCount }, (_, index) => characterMap.readUInt32BE(8 + 8 * index));
  const table = characterMap.subarray(starts.find((start) => characterMap.readUInt16BE(start) === 4));
  const listBytes = table.readUInt16BE(6);
  let lastCharacterAt = 14;
  while (table.readUInt16BE(lastCharacterAt) < character) lastCharacterAt += 2;
  const firstCharacterAt = lastCharacterAt + listBytes + 2;
  const shiftAt = firstCharacterAt + listBytes;
  const glyphsAt = shiftAt + listBytes;
  const firstCharacter = table.readUInt16BE(firstCharacterAt);
  const shift = table.readUInt16BE(shiftAt);
  const glyphsOffset = table.readUInt16BE(glyphsAt);
  if (character < firstCharacter) return 0;
  if (!glyphsOffset) return (character + shift) & 0xffff;
  const glyph = table.readUInt16BE(glyphsAt + glyphsOffset + 2 * (character - firstCharacter));
  return glyph === 0 ? 0 : (glyph + shift) & 0xffff;
}
