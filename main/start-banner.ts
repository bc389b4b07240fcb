import { parserVersion } from '#tracelet';

const line = '='.repeat(76);

/** Returns the first lines of each run in the log. They tell which versions wrote it. */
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
