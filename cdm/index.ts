export type * from './columns.ts';

/** A result document. */
export interface CDM {
  tests: readonly [{ type: string }];
}
