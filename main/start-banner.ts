import { parserVersion } from '#tracelet';

const line = '='.repeat(76);

/** Heads each run in the log, so that a reader knows which program wrote it. */
export const startBanner = (version: string) =>
  [
    '',
    line,
    `Lumatrace Startup - Version ${version}`,
    `\tTracelet version: ${parserVersion}`,
    `\tNode version: ${process.versions.node}`,
    `\tSQLite version: ${process.versions['sqlite'] ?? 'unknown'}`,
    line,
  ].join('\n');
