import { computed, linkedSignal } from '@angular/core';
import type { CDM } from '#cdm';
import type { ProjectsService } from '../state/projects.service.ts';

type Selection = Pick<ProjectsService, 'selectedRows' | 'selectedResult' | 'resultFailure' | 'shownIndex'>;

/** The document of the details. It stays until the next one has been read, so that nothing flickers. */
export function shownDocument({ selectedRows, selectedResult, resultFailure, shownIndex }: Selection) {
  const isOneShown = computed(() => selectedRows().length === 1 || (selectedRows().length > 1 && shownIndex() >= 0));
  return linkedSignal<{ isShown: boolean; read?: CDM }, CDM | undefined>({
    source: () => ({ isShown: isOneShown() && !resultFailure(), read: selectedResult() }),
    computation: ({ isShown, read }, previous) => (isShown ? (read ?? previous?.value) : undefined),
  }).asReadonly();
}
