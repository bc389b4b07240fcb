import type { FieldTree } from '@angular/forms/signals';
import { ErrorStateMatcher } from '@angular/material/core';

/** A field says what is wrong as soon as it holds something: only one that the user has not come to yet is silent. */
const whenFilled: ErrorStateMatcher = {
  isErrorState: () => false,
  isSignalErrorState: (field) => !!field && field().invalid() && (field().dirty() || !!field().value()),
};
export const showErrors = { provide: ErrorStateMatcher, useValue: whenFilled };

export const errorOf = (field: FieldTree<unknown>): string => field().errors()[0]?.message ?? '';
