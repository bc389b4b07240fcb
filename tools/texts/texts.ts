// npm run texts: lists the texts that lack a translation. With "-- --write" it adds them to the files in assets/i18n,
// with an empty `definition` to fill in, and removes texts that the program no longer has.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { translated } from '../../src/app/state/language/languages.ts';
import { bringUpToDate, isTranslated, type Translation } from './compare.ts';
import { collectTexts } from './collect.ts';

const folder = 'assets/i18n';
const texts = collectTexts();
let missing = 0;
for (const language of translated) {
  const path = `${folder}/${language}.json`;
  const file: Translation[] = existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : [];
  const current = bringUpToDate(texts, file);
  const lacking = current.filter((text) => !isTranslated(text));
  for (const { source, definition } of lacking)
    console.log(`${language}: ${source}${definition && `  (its placeholders differ: ${definition})`}`);
  console.log(`${language}: ${lacking.length} of ${texts.size} texts lack a translation`);
  missing += lacking.length;
  if (!process.argv.includes('--write')) continue;
  mkdirSync(folder, { recursive: true });
  writeFileSync(path, `${JSON.stringify(current, null, 2)}\n`);
}
process.exitCode = missing ? 1 : 0;
