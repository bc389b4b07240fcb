import assert from 'node:assert/strict';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { PDFDocument } from '@cantoo/pdf-lib';
import { readPdfText } from '../../automation/compare/read-pdf-text.ts';
import { mergePdfs } from './merge-pdfs.ts';

test('pages of several files are numbered through, upright and landscape ones', async (t) => {
  const folder = mkdtempSync(join(tmpdir(), 'merge-'));
  t.after(() => rmSync(folder, { recursive: true }));
  const parts: string[] = [];
  for (const pages of [2, 1]) {
    const part = await PDFDocument.create();
    for (let page = 0; page < pages; page++)
      part.addPage(
        [
          [595, 842],
          [842, 595],
        ][page] as [number, number],
      );
    parts.push(join(folder, `${pages}.pdf`));
    writeFileSync(parts.at(-1)!, await part.save());
  }
  const whole = join(folder, 'whole.pdf');
  await mergePdfs(parts, whole, { title: 'Κέντρο', pageNumber: 'Página {$page} de {$pages}' });
  assert.equal(await readPdfText(whole), 'Página 1 de 3\nPágina 2 de 3\nPágina 3 de 3');
  await assert.rejects(
    mergePdfs([whole, join(folder, 'none.pdf')], join(folder, 'more.pdf'), { title: '', pageNumber: '' }),
    {
      code: 'ENOENT',
    },
  );
});
