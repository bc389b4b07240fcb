import type { CDM } from '#cdm';
import type { InstrumentFeature } from '#bridge/instrument';
import { takeTurns } from '#kit/work/in-turn';
import { type InstrumentCommunications, type LinkNeeds, withoutLabelLists } from '../link.ts';
import { localTime } from '../local-time.ts';
import { scpiInstrument } from '../scpi/scpi-instrument.ts';
import type { ScpiLine } from '../scpi/scpi-line.ts';
import type { SerialPort } from '../serial-port.ts';
import { pocketProtocol } from '../wire-words.ts';
import { meterUpgrade } from './meter-upgrade.ts';

const features: readonly InstrumentFeature[] = ['datetime', 'workflow', 'filemgr'];
/** A meter loses pieces of a job when the pauses between them are shorter than this. */
const BETWEEN_PIECES_MS = 400;
const MAX_PIECE_CHARACTERS = 126;

/** Opens the link to a pocket power meter. */
export async function openMeter(
  port: SerialPort,
  line: ScpiLine,
  { clock, build, log }: LinkNeeds,
): Promise<InstrumentCommunications> {
  const instrument = await scpiInstrument(port, line, pocketProtocol);
  const oneJobAtATime = takeTurns();

  return {
    ...instrument,
    ...withoutLabelLists,
    supportsFeature: (feature) =>
      feature === 'firmware' ? majorVersion(instrument.details.assetInfo.swVersion) >= 3 : features.includes(feature),
    firmware: meterUpgrade(port, line, build, log),
    setInstrumentDateTime: () => line.send(pocketProtocol.time(localTime())),

    getProjects: () => line.askJson<string[]>(pocketProtocol.projects),
    getProjectFileList: async (project) =>
      (await line.askJson<string[]>(pocketProtocol.files))
        .filter((path) => path.startsWith(`${project}/`))
        .map((path) => path.split('/')[1] ?? '')
        .map((name) => ({ name, fileUri: name })),
    getProjectFile: (project, filename) => line.askJson<CDM>(pocketProtocol.file(project, filename)),

    sendJobFile: (job) =>
      oneJobAtATime(async () => {
        const pieces = jobPieces(job);
        await line.send(pocketProtocol.jobPieces(pieces.length));
        for (const [index, piece] of pieces.entries()) {
          await clock.pause(BETWEEN_PIECES_MS);
          await line.send(pocketProtocol.jobPiece(index + 1, piece));
        }
      }),
  };
}

/** Returns 3 for a version like "v03.03.03", and 0 for one without a minor number. */
const majorVersion = (version = '') => parseInt(/\d+(?=[.\-_])/.exec(version)?.[0] ?? '0', 10);

/** Cuts a job into pieces that the meter can take. They are sent in single quotes, so no piece may contain one. */
export function jobPieces(job: unknown): string[] {
  // Surrogates are escaped too: a cut between the two of a pair would lose their character.
  const json = JSON.stringify(job).replace(/['\ud800-\udfff]/g, escapeCharacter);
  const pieces: string[] = [];
  for (let start = 0; start < json.length; start += MAX_PIECE_CHARACTERS)
    pieces.push(json.slice(start, start + MAX_PIECE_CHARACTERS));
  return pieces;
}

const escapeCharacter = (unit: string) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`;
