import { readFileSync, globSync } from 'node:fs';
import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import Handlebars from 'handlebars';

const MAX_FOOTER_LETTERS = 32; // beside the page's number
const folder = fileURLToPath(new URL('../../../assets/reports/', import.meta.url));
let compiled: typeof Handlebars | undefined;

/** All templates of the reports; they include each other by the names of their files. */
function engine(): typeof Handlebars {
  if (compiled) return compiled;
  compiled = Handlebars.create();
  for (const file of globSync('**/*.html', { cwd: folder }))
    compiled.registerPartial(basename(file, '.html'), readFileSync(`${folder}/${file}`, 'utf8').trimEnd());
  return compiled;
}

/** A text of the user between the quotes of a style: letters and digits, all else by its number. Long ones are cut. */
function css(text: string): string {
  const shortened = text.length > MAX_FOOTER_LETTERS ? `${text.slice(0, MAX_FOOTER_LETTERS)}…` : text;
  return shortened.replace(/[^\p{L}\p{N} ]/gu, (sign) => `\\${sign.codePointAt(0)!.toString(16)} `);
}

/** Fills a template. `{{t "Length"}}` writes the user's word for an English one, `{{css label}}` a text into a style. */
export function fillTemplate(name: string, content: object, t: (text: string) => string): string {
  const template = engine().compile(`{{> ${name}}}`);
  return template(content, { helpers: { css, t: (text: string) => t(text) } });
}
