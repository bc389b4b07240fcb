import { benchProtocol, IDENTIFY } from '../../main/instruments/wire-words.ts';
import { simulatedLine, readStoredFile, type StoredFiles } from './simulated-line.ts';

interface Bench {
  files?: StoredFiles;
  version?: string;
  model?: string;
  /** How often the instrument refuses a job before it accepts one. */
  refusals?: number;
}

/** Simulates a bench instrument. It doesn't store jobs and label lists: tests find them in `heard`. */
export function simulatedBench({
  files = {},
  version = 'V03.00.07-091',
  model = 'Tarnell 4',
  refusals = 0,
}: Bench = {}) {
  const info = { assetType: 'TARNELL', model, uniqueId: 'B-2041', swVersion: version };
  const paths = () => Object.keys(files);
  const projects = () => [...new Set(paths().map((path) => path.split('/')[0]))];
  let refusalsLeft = refusals;
  const receiveJob = () => {
    if (refusalsLeft === 0) return 'OK';
    refusalsLeft--;
    return benchProtocol.refusal;
  };

  return simulatedLine((line) => {
    if (line === IDENTIFY) return `Tarnell,${model},TF-4/01,B-2041,${version}`;
    if (line === benchProtocol.info) return JSON.stringify(info);
    if (line === benchProtocol.error) return '0,"No error"';
    if (line === benchProtocol.projects) return JSON.stringify(projects());
    if (line.startsWith(benchProtocol.files())) return JSON.stringify(paths());
    if (line.startsWith(benchProtocol.job('').slice(0, -1))) return receiveJob();
    if (line.endsWith('?') || line.includes('? '))
      return readStoredFile(line, files, benchProtocol.file) ?? benchProtocol.refusal;
    return undefined;
  });
}
