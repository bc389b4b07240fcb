import { resolveCdmPath, type CDM, type CdmTest } from '#cdm';
import { Fields } from './fields.ts';
import { refused, type ParseResult } from './parse-result.ts';

/**
 * Our own simple container for results of instruments that have no public format. Little-endian:
 *
 *   8 characters  "LUMADATA"
 *   u16           version, 1
 *   text          type of the first test, such as "cd", up to a zero byte
 *   the rest      the result document, JSON in UTF-8
 */
export const containerMagic = 'LUMADATA';
export const containerVersion = 1;

const MAX_FILE_BYTES = 64 * 1024 * 1024;

export function readContainer(bytes: Uint8Array, type: CdmTest['type']): ParseResult {
  if (bytes.length === 0) return refused('The file is empty.');
  if (bytes.length > MAX_FILE_BYTES) return refused('The file is too large.');
  const fields = new Fields(bytes, 0, bytes.length);
  if (fields.characters(containerMagic.length) !== containerMagic)
    return refused("The file is not in Lumatrace's format for this ending. The instrument's own format can't be read.");
  if (fields.u16() !== containerVersion) return refused('The file comes from a newer version of Lumatrace.');
  const storedType = fields.text();
  if (fields.damaged) return refused('The file is damaged.');
  if (storedType !== type) return refused('The file holds another kind of result than its ending says.');

  const document = parseJson(bytes.subarray(fields.at));
  if (!isResultDocument(document, type)) return refused('The result in the file is damaged.');
  return { status: 'OK', comment: '', cdm: document };
}

function parseJson(bytes: Uint8Array): unknown {
  try {
    return JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes));
  } catch {
    return undefined;
  }
}

/** Checks only what the readers rely on. The import checks the document against the whole schema. */
function isResultDocument(document: unknown, type: string): document is CDM {
  const tests = resolveCdmPath(document, 'tests');
  return Array.isArray(tests) && tests[0]?.type === type && tests[0].results instanceof Object;
}
