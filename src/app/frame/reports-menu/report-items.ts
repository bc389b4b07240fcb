import type { ReportMenuItem } from '#bridge/api';

/** The reports that have a dialog, by their name in the catalogue. */
export const reportLabels: Readonly<Record<string, string>> = {
  'Detailed Report by test type PDF': $localize`Detailed Report by test type PDF`,
  'Detailed Report by label PDF': $localize`Detailed Report by label PDF`,
  'Summary Report PDF': $localize`Summary Report PDF`,
  'Summary Report CSV': $localize`Summary Report CSV`,
  'Detailed Report CSV': $localize`Detailed Report CSV`,
  'Tier1 MPO Summary Report CSV': $localize`Tier1 MPO Summary Report CSV`,
};

interface CatalogueRow {
  id: string;
  doc: { menuName?: string; content?: string };
}

/** The entries of a catalogue's reply; none where it holds no rows. */
export function reportItems(catalogue: unknown): ReportMenuItem[] {
  const rows = (catalogue as { rows?: readonly CatalogueRow[] } | undefined)?.rows ?? [];
  return rows.map(({ id, doc }) => ({ id, menuName: doc.menuName || 'Unknown Report', content: doc.content ?? '' }));
}
