import type { CDM } from '#cdm';
import { containerMagic, containerVersion } from '../../tracelet/container.ts';
import { ByteWriter } from './byte-writer.ts';

/** Returns a `.rvln`, `.ocd`, `.ats` or `.pmd` file with this result. */
export function containerFile(document: CDM): Uint8Array {
  const file = new ByteWriter().characters(containerMagic).u16(containerVersion).text(document.tests[0].type);
  return file.characters(JSON.stringify(document)).done();
}
