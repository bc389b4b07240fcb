import { readFileSync, globSync } from 'node:fs';
import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import Handlebars from 'handlebars';

const MAX_FOOTER_CHARACTERS = 32; // more don't fit beside the page number
const folder = fileURLToPath(new URL('../../../assets/reports/', import.meta.url));
let compiled: typeof Handlebars | undefined;

/** Loads all templates of the reports, which include each other by file name. */
function engine(): typeof Handlebars {
  if (compiled) return compiled;
  compiled = Handlebars.create();
  for (const file of globSync('**/*.html', { cwd: folder }))
    compiled.registerPartial(basename(file, '.html'), readFileSync(`${folder}/${file}`, 'utf8').trimEnd());
  return compiled;
}

/** Escapes a text of the user for a string in CSS: all but letters, digits and blanks. Long texts are cut. */
function css(text: string): string {
  const shortened = text.length > MAX_FOOTER_CHARACTERS ? `${text.slice(0, MAX_FOOTER_CHARACTERS)}…` : text;
  return shortened.replace(/[^\p{L}\p{N} ]/gu, (character) => `\\${character.codePointAt(0)!.toString(16)} `);
}

/** Fills a template. In templates, `{{t "Length"}}` translates a text, and `{{css label}}` escapes one for a style. */
export function fillTemplate(name: string, content: object, t: (text: string) => string): string {
  const template = engine().compile(`{{> ${name}}}`);
  return template(content, { helpers: { css, t: (text: string) => t(text) } });
}
