import type { Watch } from '../work/in-slices.ts';

/** The work of a dialog: answers why the dialog stays open, and nothing when all is done. */
export type Submit = (watch: Watch) => Promise<string | void>;

/** Why a dialog stays open whose results were refused; nothing when all were changed, or the user stopped the work. */
export function notChangedText(count: number, { stop }: Watch = {}): string | undefined {
  if (!count || stop?.aborted) return undefined;
  return count === 1 ? $localize`One result was not changed.` : $localize`${count}:count: results were not changed.`;
}
