import { documentExport } from './export-documents.ts';
import { sourceFileExport } from './export-source-files.ts';

export const resultActions = () => ({
  'test-export-file': documentExport(),
  'test-export-binaries': sourceFileExport(),
});
