import { frontPage, type ResultCount } from './pages/front-page.ts';
import { pageWriter, type PageWriter } from './pages/page-writer.ts';
import { resultPage } from './pages/result-page.ts';
import { fillTemplate } from './pages/templates.ts';
import { paperSize } from './paper-size.ts';
import { fromDocuments } from './read-document.ts';
import type { PageOrder } from './report-kind.ts';

export interface DrawnBatch {
  readonly html: string;
  /** Why some results have no page, by their ids. */
  readonly failed: Readonly<Record<string, string>>;
}

/** The pages of some results as one document; photos go into `folder`. */
export async function drawBatch(
  database: string,
  ids: readonly string[],
  order: PageOrder,
  folder: string,
): Promise<DrawnBatch> {
  const writer = pageWriter(order, folder);
  const { made: pages, failed } = await fromDocuments(database, ids, (document) => resultPage(writer, document, order));
  return { html: documentOf(writer, order, { pages }), failed };
}

/** The page that heads a report. */
export function drawFront(order: PageOrder, counts: readonly ResultCount[]): string {
  const writer = pageWriter(order, '');
  return documentOf(writer, order, { summary: frontPage(writer, order, counts) });
}

const documentOf = ({ t, locale }: PageWriter, { product, reportTitle, header }: PageOrder, content: object) =>
  fillTemplate(
    'detailedReport',
    { title: reportTitle, product, locale, paper: paperSize(header.country), ...content },
    t,
  );
