import { parentPort, workerData } from 'node:worker_threads';
import { comparePdfFiles } from './compare-pdf.ts';

const result = await comparePdfFiles(...(workerData as Parameters<typeof comparePdfFiles>)).catch(
  ({ message }: Error) => {
    throw new Error(message); // the PDF reader's own errors would lose it on their way to the host
  },
);
parentPort?.postMessage(result);
