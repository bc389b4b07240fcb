import type { Watch } from '../work/in-slices.ts';

/** The work of a dialog. Resolves to the reason why the dialog must stay open, or to nothing when all is done. */
export type Submit = (watch: Watch) => Promise<string | void>;

/**
 * Returns why a dialog stays open when some results were not changed. Returns undefined when all were changed, or when
 * the user has stopped the work.
 */
export function notChangedText(count: number, { stop }: Watch = {}): string | undefined {
  if (!count || stop?.aborted) return undefined;
  return count === 1 ? $localize`One result was not changed.` : $localize`${count}:count: results were not changed.`;
}
