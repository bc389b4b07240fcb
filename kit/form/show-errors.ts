import type { FieldTree } from '@angular/forms/signals';
import { ErrorStateMatcher } from '@angular/material/core';

/**
 * Fields show an error as soon as they have a value or were changed. An empty field stays silent until the user reaches
 * it.
 */
const whenFilled: ErrorStateMatcher = {
  isErrorState: () => false,
  isSignalErrorState: (field) => !!field && field().invalid() && (field().dirty() || !!field().value()),
};
export const showErrors = { provide: ErrorStateMatcher, useValue: whenFilled };

export const errorOf = (field: FieldTree<unknown>): string => field().errors()[0]?.message ?? '';
