import { randomUUID } from 'node:crypto';
import type { Push } from '#bridge/objects';
import type { AutomationPdfResult } from '#bridge/reports';
import type { Log } from '../log.ts';

const TIME_LIMIT_MS = 600_000;

type PdfResult = Omit<AutomationPdfResult, 'requestId'>;

/** Reports that the screens draw for automation: each answer goes to the request that it names. */
export function pdfRequests(push: Push, log: Log) {
  const pending = new Map<string, { resolve: (result: PdfResult) => void; timer: NodeJS.Timeout }>();

  return {
    triggerRendererPdf: (pdfData: unknown, outputPath: string) =>
      new Promise<PdfResult>((resolve, reject) => {
        const requestId = randomUUID();
        const timer = setTimeout(() => {
          pending.delete(requestId);
          reject(new Error('[Automation] PDF generation via renderer timed out after 10 minutes'));
        }, TIME_LIMIT_MS).unref();
        pending.set(requestId, { resolve, timer });
        push('automation:generate-pdf', { pdfData, outputPath, requestId });
        log.info('[Automation] Sent automation:generate-pdf to renderer', requestId);
      }),

    /** Late and unknown answers change nothing. */
    async automationPdfResult({ requestId, ...result }: AutomationPdfResult): Promise<void> {
      const request = pending.get(requestId);
      if (!request) return;
      clearTimeout(request.timer);
      pending.delete(requestId);
      log.info('[Automation] Received automation:pdf-result', requestId, result.success);
      request.resolve(result);
    },
  };
}
