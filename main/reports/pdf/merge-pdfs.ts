import { readFileSync } from 'node:fs';
import { PDFDocument, PDFName, type PDFRef } from '@cantoo/pdf-lib';
import { PdfFile } from './pdf-file.ts';
import { embedReportFont } from './report-font.ts';

const FONT_SIZE_PT = 7.5;
/** Height above the lower edge of the page, the same as for the other texts of the footer. */
const BASELINE_PT = 16.5;
/** The colour of the other texts of the footer, `--lum-text-2` in assets/tokens.css. */
const TEXT_COLOR = [0x4a, 0x58, 0x62].map((part) => (part / 255).toFixed(3)).join(' ');
const FONT_KEY = PDFName.of('PageNumber');

interface PdfTexts {
  readonly title: string;
  /** A text with placeholders, such as "Page {$page} of {$pages}". */
  readonly pageNumber: string;
}

/** Joins files and numbers all pages, from 1 for the first. Keeps only one of the files in memory at a time. */
export async function mergePdfs(
  inputPaths: readonly string[],
  outputPath: string,
  { title, pageNumber }: PdfTexts,
): Promise<void> {
  const merged = await PDFDocument.create();
  merged.setTitle(title);
  const { catalog, context } = merged;
  const file = new PdfFile(outputPath, context);
  try {
    const { font, widthOf } = embedReportFont(context);
    const tree = catalog.get(PDFName.of('Pages')) as PDFRef;
    const pages: { ref: PDFRef; footer: PDFRef; widthPt: number }[] = [];
    for (const path of inputPaths) {
      const part = await PDFDocument.load(readFileSync(path), { updateMetadata: false });
      for (const page of await merged.copyPages(part, part.getPageIndices())) {
        const footer = context.nextRef(); // its text is written when all pages are counted
        page.node.setParent(tree);
        page.node.setFontDictionary(FONT_KEY, font);
        page.node.addContentStream(footer);
        pages.push({ ref: page.ref, footer, widthPt: page.getWidth() });
      }
      file.write();
    }
    pages.forEach(({ footer, widthPt }, index) => {
      const text = pageNumber.replace('{$page}', String(index + 1)).replace('{$pages}', String(pages.length));
      const leftPt = (widthPt - widthOf(text) * FONT_SIZE_PT) / 2;
      const characters = Buffer.from(text, 'latin1').toString('hex');
      const style = `${FONT_KEY} ${FONT_SIZE_PT} Tf ${TEXT_COLOR} rg ${leftPt.toFixed(2)} ${BASELINE_PT} Td`;
      context.assign(footer, context.stream(`BT ${style} <${characters}> Tj ET`));
    });
    context.assign(tree, context.obj({ Type: 'Pages', Kids: pages.map(({ ref }) => ref), Count: pages.length }));
    file.end();
  } finally {
    file.close();
  }
}
