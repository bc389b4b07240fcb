import { parentPort, workerData } from 'node:worker_threads';
import { compareCsvFiles } from './compare-csv.ts';
import { comparePdfFiles } from './compare-pdf.ts';

/** The files to compare, and the options. */
export type Comparison = { csv: Parameters<typeof compareCsvFiles> } | { pdf: Parameters<typeof comparePdfFiles> };

async function compare(task: Comparison): Promise<object> {
  return 'csv' in task ? compareCsvFiles(...task.csv) : comparePdfFiles(...task.pdf);
}

const result = await compare(workerData as Comparison).catch(({ message }: Error) => {
  throw new Error(message); // the PDF reader's own errors would reach the host without their message
});
parentPort?.postMessage(result);
