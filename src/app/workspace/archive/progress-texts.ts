import type { ExportProgress, ImportProgress } from '#bridge/db';

const exportPhases: Readonly<Record<ExportProgress['phase'], string>> = {
  querying: $localize`Querying document index...`,
  loading: $localize`Loading documents...`,
  compressing: $localize`Compressing...`,
  writing: $localize`Writing file...`,
  deleting: $localize`Cleaning up...`,
};
const importPhases: Readonly<Record<ImportProgress['phase'], string>> = {
  decompressing: $localize`Decompressing archive...`,
  counting: $localize`Scanning documents...`,
  importing: $localize`Importing documents...`,
};

const percentOf = ({ done, total }: { done: number; total: number }) => Math.round((100 * done) / (total || 1));

/** Returns what the export is doing and, if known, how much of it is done. */
export function exportText(progress: ExportProgress): string {
  const { phase, done, total } = progress;
  const text = exportPhases[phase];
  if (phase === 'compressing') return `${text} ${percentOf(progress)}%`;
  if (phase !== 'loading' || !total) return text;
  return `${text} ${$localize`${done}:done: of ${total}:total: documents`}`;
}

export function importText(progress: ImportProgress): string {
  const { phase, done, total } = progress;
  const text = importPhases[phase];
  if (phase === 'counting' || !total) return text;
  const amount =
    phase === 'importing' ? $localize`${done}:done: of ${total}:total: records` : `${percentOf(progress)}%`;
  return `${text} ${amount}`;
}
