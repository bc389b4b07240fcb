import { inject } from '@angular/core';
import { ResultImport } from './result-import.service.ts';

export function importActions() {
  const imports = inject(ResultImport);
  return { 'test-import-file': () => imports.choose() };
}
