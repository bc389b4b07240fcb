import type { ReportMenuItem } from '#bridge/api';

interface CatalogueRow {
  id: string;
  doc: { menuName?: string; content?: string };
}

/** The entries of a catalogue's reply; none where it holds no rows. */
export function reportItems(catalogue: unknown): ReportMenuItem[] {
  const rows = (catalogue as { rows?: readonly CatalogueRow[] } | undefined)?.rows ?? [];
  return rows.map(({ id, doc }) => ({ id, menuName: doc.menuName || 'Unknown Report', content: doc.content ?? '' }));
}
